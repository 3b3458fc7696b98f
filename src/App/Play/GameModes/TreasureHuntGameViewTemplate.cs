using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using static App.Play.GameModes.TreasureHuntGameView;
using static Engine.Motion.Condition;

namespace App.Play.GameModes;

[Template("TreasureHuntGameView")]
internal static class TreasureHuntGameViewTemplate
{
    private const float OpenSeconds = 2.5f;

    private static readonly (string Sprite,
        string Sky)[] countries = [("treasure-nowhere", ""), ("treasure-sand", "FFE7B3"), ("treasure-grass", "BFE3F7"),
            ("treasure-water", "DDF3FC")];

    private static readonly StateTable chest = new StateTable()
        .State("Slow", Shaking("Slow", 1.6f, 3))
        .State("Fast", Shaking("Fast", 0.5f, 6))
        .State("Open", new Clip("Open", OpenSeconds)
            .Pose(static (all, time) => Show(all, isOpen: true, 0, 1 + 0.12f * MathF.Max(0, 1 - time * 4))))
        .Go(null, "Open", Trigger(OpenTrigger)).GoAtEnd("Open", "Slow")
        .Go("Slow", "Fast", Equal(ChestState, (int)ChestAnimationState.FastShake)).Go("Fast", "Slow",
            Equal(ChestState, (int)ChestAnimationState.SlowShake));

    internal static TreasureHuntGameView Make()
    {
        SceneObject box = null!;
        var hints = new List<SceneObject>();
        return GameModeViewBuilding.New<TreasureHuntGameView>("TreasureHuntGameView", 0.5f, Fill, view =>
        {
            view.Character = box.Add<UiGroup>();
            view.Hints = hints;
            view.Chest = box.Add<StateAnimator>(animator => animator.Table = chest);
        });

        void Fill(SceneObject root)
        {
            var land = new SceneObject("Land", root);
            land.Rect.Fill();
            foreach (var (sprite, sky) in countries)
            {
                var hint = land.Put<UiGroup>(sprite).Object;
                hint.Rect.Fill();
                // starts low
                if (sky.Length > 0)
                    hint.Put<Shape>("Sky", shape => shape.Tint = Color.Hex(sky)).Rect.Fill(0, 0, 0, -100 * GameModeViewBuilding.Scale);
                hint.PutStrip("Ground", sprite, 400);
                ShowLand(hint, hints.Count == 0 ? 1 : 0);
                hints.Add(hint);
            }
            box = new SceneObject("Chest", root);
            box.Rect.Pin(new(0.5f, 0), default, new System.Numerics.Vector2(528, 440) * GameModeViewBuilding.Scale);
            (box.Rect.Pivot, box.Rect.Position2) = (new(0.5f, 0), new(0, 110 * GameModeViewBuilding.Scale));
            box.PutSprite("Shadow", "pictures/shadow").StandAt(0.5f, -20, 560, 60).KeepsAspect = false;
            box.PutSprite("Closed", "chest-closed").Rect.Fill();
            box.PutSprite("Open", "chest-open").Rect.Fill();
        }
    }

    private static Clip Shaking(string name, float seconds, float degrees) => new Clip(name, seconds, loops: true).Pose((all, time) =>
        Show(all, isOpen: false, time < seconds / 2 ? degrees * MathF.Sin(time / seconds * MathF.Tau * 4) : 0, 1)); // shakes, then pauses

    private static void Show(SceneObject chest, bool isOpen, float degrees, float size)
    {
        (chest.Child("Closed")!.Active, chest.Child("Open")!.Active) = (!isOpen, isOpen);
        chest.Rect.LocalRotation = Turn.FromAngles(0, 0, degrees);
        chest.Rect.LocalScale = new(size, size, 1);
    }
}
