using App.AccountService;
using App.Creations.Sharing;
using App.Data.Serialization;
using App.Data.UserData;
using App.Debugging;
using App.Field.Training;
using App.UI.Buttons;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using ServiceSdk.Profile;

namespace Gallery.App;

/// <summary>The small views that several screens share.</summary>
public sealed class ProfileViewsPage : GalleryPage
{
    private readonly SampleProfile profile = new();
    private RaceRoom? races;
    private ModeButtonGroup? modes;

    public override string Title => "The user, race scores, mode buttons, developers' rows";

    public override IEnumerable<PageState> States =>
    [
        new("Sign in", () => profile.Become(Packaged.Load<Sprite>("figures/varno"))), new("Sign out", () => profile.Become(null)),
        new("Race", () => races!.SaveRaceStats(Chance.Below(100))), new("Mode buttons", () => modes!.Toggle()),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var grid = root.Put<Grid>("Cards", grid =>
        {
            grid.Cell = root.Rect.Size * 0.5f - new System.Numerics.Vector2(32);
            grid.Spacing = new(16);
            grid.Align = Align.Middle;
        }).Object;
        grid.Rect.Fill();

        var user = Card(grid, "User", ColorLibrary.Blue, ColorLibrary.White);
        Lifecycle.Build(() =>
        {
            var avatar = user.PutAvatar("Avatar", MathF.Min(144, root.Rect.Height / 5));
            avatar.Rect.Pin(new(0.5f), new(0, -12), avatar.Rect.ExtraSize);
            avatar.InjectDependencies(profile);
            return avatar;
        });

        races = new(new("gallery-state", new JSONSerializer<UserStateStore>()));
        var scores = Card(grid, "Races");
        Lifecycle.Build(() =>
        {
            var rows = scores.Put<Column>("Rows", column => (column.Spacing, column.Align) = (12, Align.Middle)).Object;
            rows.Rect.Fill();
            var (last, best) = (Score(rows, "Last"), Score(rows, "Best"));
            var stats = rows.Add<RacingStatsView>(view => (view.LastRaceScoreText, view.BestRaceScoreText) = (last, best));
            stats.InjectDependencies(races);
            return stats;
        });

        var buttons = Card(grid, "Modes", ColorLibrary.PaleGreen, ColorLibrary.DarkGreen);
        var group = new SceneObject("Modes", buttons);
        group.Rect.Pin(new(0.5f, 0), new(0, 24), new(56));
        foreach (var (name, icon) in new[] { ("Play", LineIcon.Play), ("Add", LineIcon.Plus), ("Done", LineIcon.Check) })
            group.PutRoundButton(name, icon, ButtonLook.Second).Clicked += () => modes!.TurnOff();
        modes = Lifecycle.Build(() => group.Add<ModeButtonGroup>(modes =>
            modes.ButtonGroupAnimator = group.Add<StateAnimator>(animator => animator.Table = ModeButtonGroup.Rising)));
        var opener = buttons.PutRoundButton("Open", LineIcon.Down, ButtonLook.Plain);
        opener.Rect.Pin(new(0.5f, 0), new(0, 24), new(56));
        opener.Content!.Place.LocalAngles = new(0, 0, 180);
        opener.Clicked += modes.Toggle;

        var info = Card(grid, "For developers").Put<Column>("Rows", column =>
        {
            column.Padding = new(24, 56, 24, 16);
            column.Spacing = 6;
            column.StretchesWidth = true;
        }).Object;
        info.Rect.Fill();
        foreach (var (name, value) in new[] { ("Frame rate", $"{Loop.FrameRate}"), ("Figures", "2"), ("Language", "English"),
            ("Screen", $"{root.Rect.Width} × {root.Rect.Height}") })
        {
            var row = info.PutDebugInfo(name);
            row.SetName(name);
            row.SetValue(value);
        }

        profile.Become(Packaged.Load<Sprite>("figures/pelto"));
        if (buttons.Rect.Height > 300) modes.TurnOn();
        races.SaveRaceStats(64);
        races.SaveRaceStats(41);
    }

    private static SceneObject Card(SceneObject grid, string title, Color? ground = null, Color? ink = null)
    {
        var card = grid.Put<Shape>(title, shape =>
        {
            shape.Corners = 24;
            shape.Shadow = 4;
            shape.Tint = ground ?? ColorLibrary.White;
        }).Object;
        card.Rect.ExtraSize = grid.Get<Grid>()!.Cell;
        var caption = card.PutLabel("Caption", title, 20, 700);
        caption.Tint = ink ?? ColorLibrary.DarkBlue;
        caption.Rect.Pin(new(0, 1), new(24, -16), new(300, 28));
        return card;
    }

    private static Label Score(SceneObject rows, string name)
    {
        var row = rows.Put<Row>(name, row => (row.Spacing, row.Align) = (12, Align.Middle)).Object;
        row.PutLabel("Name", name, 22, 700).Object.Add<SizeHints>(hints => hints.Width = 72);
        row.Put<Picture>("Coin", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/coin")).Object.Add<SizeHints>(hints =>
        {
            hints.Width = 40;
            hints.Height = 40;
        });
        var score = row.PutLabel("Score", "", 28, 700);
        score.Object.Add<SizeHints>(hints => hints.Width = 64);
        return score;
    }

    private sealed class SampleProfile : IProfileServiceFacade
    {
        public bool HasUserProfile { get; private set; }
        public Sprite? AvatarSprite { get; private set; }
        public string DisplayName => "Mika";
        public string UserID => "mika";
        public event Action<IUserProfile?>? OnProfileUpdated;

        public void Become(Sprite? avatar)
        {
            (HasUserProfile, AvatarSprite) = (avatar is not null, avatar ?? AvatarSprite);
            OnProfileUpdated?.Invoke(null);
        }
    }
}
