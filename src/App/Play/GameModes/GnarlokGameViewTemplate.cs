using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using static Engine.Motion.Condition;

namespace App.Play.GameModes;

[Template("GnarlokGameView")]
internal static class GnarlokGameViewTemplate
{
    private const float JumpSeconds = 0.45f, JumpHeight = 70;
    private const int Looks = 1;
    private const float Gap = 16;

    private static readonly Color night = Color.Hex("2A1260");

    private static readonly StateTable guard = new StateTable()
        .State("Asleep", Still("Asleep"))
        .State(GnarlokGameView.AttackJump, new Clip(GnarlokGameView.AttackJump, JumpSeconds)
            .Curve(new(new CurveKey(0, 0), new(JumpSeconds / 2, 1), new(JumpSeconds, 0)),
                static (all, part) => all.Rect.Position2 = new(0, part * JumpHeight * GameModeViewBuilding.Scale)))
        .State("Awake", Still("Awake"))
        .Go("Asleep", GnarlokGameView.AttackJump, Equal(GnarlokGameView.State, Looks)).GoAtEnd(GnarlokGameView.AttackJump, "Awake")
        .Go("Awake", "Asleep", Less(GnarlokGameView.State, Looks)).Go("Awake", "Asleep", More(GnarlokGameView.State, Looks));

    internal static GnarlokGameView Make()
    {
        SceneObject jumping = null!, asleep = null!, looks = null!, caught = null!, prompt = null!;
        UiGroup character = null!;
        StopMotionController studio = null!;
        Label text = null!;
        return GameModeViewBuilding.New<GnarlokGameView>("GnarlokGameView", 0.24f, Fill, view =>
        {
            view.Character = character;
            view.NotLooking = asleep;
            view.Looking = looks;
            view.Caught = caught;
            view.Studio = studio;
            (view.ActionText, view.Prompt) = (text, prompt);
            var coins = view.CoinPopup.Rect; // below what the guard says, which must be read from across the room
            (coins.AnchorLow, coins.AnchorHigh) = (new(0.5f, 1), new(0.5f, 1));
            coins.Position2 = new(0, prompt.Rect.Position2.Y - prompt.Rect.Height - Gap - coins.Height / 2);
            view.Game = jumping.Add<StateAnimator>(animator => animator.Table = guard);
        });

        void Fill(SceneObject root)
        {
            PutShade(root, 0.7f, 1, night, night.WithOpacity(0));
            PutShade(root, 0, 0.4f, night.WithOpacity(0), night);
            var sky = root.PutSprite("Sky", "gnarlok-sky");
            sky.KeepsAspect = false;
            sky.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 1.6f));
            character = root.Put<UiGroup>("Character");
            character.Rect.Fill();
            jumping = new SceneObject("Guard", character.Object);
            jumping.Rect.Fill();
            var body = jumping.PutSprite("Studio", "gnarlok-body").StandAt(0.5f, 44, 717, 594);
            studio = body.Object.Add<StopMotionController>(motion => motion.Pose = Breathe);
            asleep = PutFace(body.Object, "NotLooking", "gnarlok-asleep");
            var signs = asleep.PutSprite("Snores", "gnarlok-sleep-signs");
            signs.Rect.Pin(new(0.93f, 0.86f), default, new(150 * GameModeViewBuilding.Scale));
            looks = PutFace(body.Object, "Looking", "gnarlok-looks");
            looks.Active = false;
            caught = jumping.PutSprite("Caught", "gnarlok-caught").StandAt(0.5f, 84, 690, 572).Object;
            caught.Active = false;
            root.PutStrip("Ground", "gnarlok-ground", 100);
            (prompt, text) = PutPrompt(root);
        }
    }

    /// <summary>Moves the guard slowly up and down, as in deep sleep.</summary>
    private static void Breathe(SceneObject guard, float time)
    {
        var breath = MathF.Sin(time * 2.2f) * 0.02f;
        guard.Rect.LocalScale = new(1 - breath / 2, 1 + breath, 1);
    }

    private static Clip Still(string name) => new Clip(name, 0).Pose(static (all, _) => all.Rect.Position2 = Vector2.Zero);

    private static SceneObject PutFace(SceneObject body, string name, string sprite)
    {
        var face = body.PutSprite(name, sprite);
        face.Rect.Fill();
        return face.Object;
    }

    private static void PutShade(SceneObject root, float from, float to, Color upper, Color lower)
    {
        var shade = root.Put<Shape>("Shade", shape => (shape.Tint, shape.LowerColor) = (upper, lower));
        shade.Rect.Fill();
        (shade.Rect.AnchorLow, shade.Rect.AnchorHigh) = (new(0, from), new(1, to));
    }

    private static (SceneObject Prompt, Label Text) PutPrompt(SceneObject root)
    {
        var (height, size) = Device.IsTablet ? (96, 64) : (60, 40);
        var pill = root.Put<Shape>("Prompt", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Shadow = 8;
            shape.ShadowColor = ColorLibrary.Night.WithOpacity(0.24f);
        });
        pill.Rect.Pin(new(0.5f, 1), new(0, Device.IsTablet ? -32 : -12), new(300, height));
        pill.Object.Add<Row>(row => (row.Padding, row.Align) = (new(size * 9 / 10, 0, size * 9 / 10, 0), Align.Middle));
        pill.Object.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        var label = pill.Object.PutLabel("Text", "", size, 700);
        (label.Tint, label.Wraps, label.Stand) = (ColorLibrary.DarkBlue, false, TextStand.Capitals);
        pill.Object.Active = false;
        return (pill.Object, label);
    }
}
