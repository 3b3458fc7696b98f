using System.Numerics;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using static Engine.Motion.Condition;

namespace App.Play.GameModes;

[Template("BewareOfVumbleGameView")]
internal static class BewareOfVumbleGameViewTemplate
{
    private const float RoundSeconds = 8;

    /// <summary>The height of the ghost above the bushes.</summary>
    private const float Hidden = -200, Risen = 50;

    private static readonly StateTable ghost = new StateTable()
        .State("Away", new Clip("Away", RoundSeconds, loops: true).Pose(static (all, time) =>
            Place(all, 180 * MathF.Sin(time * MathF.Tau / RoundSeconds), Hidden + 16 * MathF.Sin(time * 4))))
        .State("Looks", new Clip("Looks", BewareOfVumbleGameView.GlideSeconds).Pose(static (all, _) => Place(all, 0, Risen)))
        .State("Caught", new Clip("Caught", 0.8f, loops: true)
            .Pose(static (all, time) => Place(all, 0, Risen + 40 * MathF.Abs(MathF.Sin(time * MathF.PI / 0.8f)))))
        .Go(null, "Away", Equal(BewareOfVumbleGameView.State, (int)HiderState.Hiding))
        .Go(null, "Looks", Equal(BewareOfVumbleGameView.State, (int)HiderState.Looking))
        .Go(null, "Caught", Equal(BewareOfVumbleGameView.State, (int)HiderState.Caught));

    internal static BewareOfVumbleGameView Make()
    {
        UiGroup character = null!;
        SceneObject all = null!;
        SceneObject[] states = [];
        return GameModeViewBuilding.New<BewareOfVumbleGameView>("BewareOfVumbleGameView", 0.5f, Fill, view =>
        {
            view.Character = character;
            view.NotLooking = states[0];
            view.Looking = states[1];
            view.Caught = states[2];
            view.Game = all.Add<StateAnimator>(animator => animator.Table = ghost);
        });

        void Fill(SceneObject root)
        {
            root.PutStrip("Trees", "vumble-trees", 460);
            character = root.Put<UiGroup>("Character");
            character.Rect.Fill();
            all = new SceneObject("Ghost", character.Object);
            all.Rect.Fill();
            all.Rect.Position2 = PlaceAt(0, Hidden);
            states = [.. ((string[])["vumble-away", "vumble-looks", "vumble-caught"])
                .Select(sprite => all.PutSprite(sprite, sprite).StandAt(0.5f, 60, 480, 420).Object)];
            (states[1].Active, states[2].Active) = (false, false);
            root.PutStrip("Bushes", "vumble-bushes", 260);
        }
    }

    private static void Place(SceneObject ghost, float x, float y) =>
        ghost.FindAbove<BewareOfVumbleGameView>()!.GlideTo(PlaceAt(x, y));

    private static Vector2 PlaceAt(float x, float y) => new Vector2(x, y) * GameModeViewBuilding.Scale;
}
