using System.Numerics;
using App.Figures.Pictures;
using App.Sets;
using App.UI.Buttons;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Training.Lessons;

/// <summary>Creates the buttons for all kinds of exercises.</summary>
internal static class ExerciseButtonConfig
{
    private static readonly Color ground = Color.Hex("E3F2FB");

    /// <summary>The kinds of exercises that open one of the app's screens.</summary>
    private static readonly ScreenChangeConfig[] screenChanges = [
        new((ExerciseType)6, "keep-a-picture", "camera", UiScreenType.LocalUserCreationOverview)];

    public static Vector2 Size => Device.IsTablet ? new(198, 162) : new(136, 111);
    private static int Inset => Device.IsTablet ? 12 : 8;
    private static int BadgeSize => Device.IsTablet ? 48 : 36;

    public static ExerciseButton PutExerciseButton(this SceneObject parent, ExerciseType kind) =>
        Lifecycle.Build<ExerciseButton>(() => kind switch
        {
            ExerciseType.Video => PutVideo(parent),
            ExerciseType.BuildingInstruction => PutZorv(parent),
            ExerciseType.DeviceRosterShortcut => PutRosterShortcut(parent),
            ExerciseType.Blueprint or ExerciseType.Play or ExerciseType.PlayRace => Put<ExerciseButton>(parent, out _),
            _ => PutScreenChange(parent),
        });

    private static ExerciseButtonVideo PutVideo(SceneObject parent)
    {
        var button = Put<ExerciseButtonVideo>(parent, out var content);
        var (play, download, progress) = (PutBadge(content, "Play"), PutBadge(content, "Download"), PutBadge(content, "Progress"));
        var inside = BadgeSize / 4f;
        var triangle = play.Put<LineIcon>("Icon", icon => (icon.Path, icon.Tint) = (LineIcon.Play, ColorLibrary.Blue));
        triangle.Rect.Fill(inside, inside, inside - 2, inside);
        download.Put<Picture>("Icon", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("icons/download");
            picture.Tint = ColorLibrary.Blue;
        }).Rect.Fill(inside, inside, inside, inside);
        button.ProgressLeft = progress.PutRing(BadgeSize - 10);
        (button.PlayIcon, button.DownloadIcon, button.Progress) = (play, download, progress);
        return button;
    }

    private static ExerciseButtonZorv PutZorv(SceneObject parent)
    {
        var button = Put<ExerciseButtonZorv>(parent, out var content);
        button.Get<ButtonAudio>()!.Type = ButtonAudio.AudioType.ZorvButton;
        var pill = PutPill(content, "Count", ColorLibrary.White);
        pill.Rect.Pin(Vector2.Zero, new(Inset), pill.Rect.ExtraSize);
        (button.MultipleBuild, button.CountLabel) = (pill.Object, PutWords(pill, ColorLibrary.AlmostBlack));
        return button;
    }

    private static ExerciseButtonRosterShortcut PutRosterShortcut(SceneObject parent)
    {
        var button = Put<ExerciseButtonRosterShortcut>(parent, out var content);
        button.ThumbnailIcon.Object.Active = false;
        var figure = content.Put<Picture>("Figure", picture => picture.KeepsAspect = true);
        figure.Object.ChildIndex = 1; // below the texts
        figure.Rect.Fill(Inset, Inset, Inset, Inset);
        button.FigureImageSelector = figure.Object.Add<FigureImageSelector>();
        return button;
    }

    private static ExerciseButtonScreenChange PutScreenChange(SceneObject parent)
    {
        var button = Put<ExerciseButtonScreenChange>(parent, out var content);
        var inside = BadgeSize / 4f;
        var icon = PutBadge(content, "Details").Put<Picture>("Icon", picture => picture.Tint = ColorLibrary.Blue);
        icon.Rect.Fill(inside, inside, inside, inside);
        (button.DetailsIcon, button.Configs) = (icon, screenChanges);
        return button;
    }

    private static T Put<T>(SceneObject parent, out SceneObject content) where T : ExerciseButton, new()
    {
        var root = new SceneObject("Exercise", parent);
        root.Rect.ExtraSize = Size;
        var corners = Device.IsTablet ? 20 : 14;
        var face = root.Add<Shape>(shape =>
        {
            shape.Corners = corners;
            shape.Tint = ground;
            shape.Lip = Button.Lip;
            shape.LipColor = ColorLibrary.WhiteLip;
            shape.RingColor = ColorLibrary.BrightBlue;
        });
        var inside = content = new SceneObject("Content", root);
        inside.Rect.Fill();
        var frame = inside.Put<Shape>("Frame", shape => (shape.Corners, shape.CatchesTouches) = (corners, false)).Object;
        frame.Rect.Fill();
        frame.Add<Mask>().ShowsPicture = false;
        var picture = frame.Put<Picture>("Picture", picture => picture.CatchesTouches = false);
        picture.Rect.Fill();

        var started = PutPill(inside, "GetStarted", ColorLibrary.Blue);
        started.Rect.Pin(Vector2.UnitY, new(Inset, -Inset), started.Rect.ExtraSize);
        var words = PutWords(started, ColorLibrary.White);
        var view = root.Add<GetStartedView>(view => (view.Indicator, view.Text) = (started, words.Object.Add<Localize>()));
        started.Object.Active = false;

        var button = root.Add<Button>(button => (button.Face, button.Content) = (face, inside));
        root.Add<ButtonAudio>();
        return root.Add<T>(exercise =>
        {
            exercise.Button = button;
            exercise.ThumbnailIcon = picture;
            exercise.GetStarted = view;
            exercise.CheckMark = PutCheckMark(inside);
        });
    }

    private static SceneObject PutCheckMark(SceneObject content)
    {
        var size = Device.IsTablet ? 40 : 30;
        var mark = content.Put<Shape>("CheckMark", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.Green;
            shape.Ring = 4;
            shape.CatchesTouches = false;
        });
        mark.Rect.Pin(Vector2.One, Vector2.Zero, new(size));
        (mark.Rect.Pivot, mark.Rect.Position2) = (new(0.5f), new(-size * 0.4f));
        var sign = mark.Object.Put<LineIcon>("Icon", icon => (icon.Path, icon.Tint, icon.Width) = (LineIcon.Check, ColorLibrary.White, 5));
        sign.Rect.Fill(size / 6f, size / 6f, size / 6f, size / 6f);
        mark.Object.Active = false;
        return mark.Object;
    }

    private static SceneObject PutBadge(SceneObject content, string name)
    {
        var badge = content.Put<Shape>(name, shape => (shape.Corners, shape.CatchesTouches) = (Corners.Pill, false));
        badge.Rect.Pin(Vector2.Zero, new(Inset), new(BadgeSize));
        return badge.Object;
    }

    private static Shape PutPill(SceneObject content, string name, Color color)
    {
        var pill = content.Put<Shape>(name, shape => (shape.Corners, shape.Tint, shape.CatchesTouches) = (Corners.Pill, color, false));
        pill.Rect.ExtraSize = new(48, Device.IsTablet ? 34 : 24);
        pill.Object.Add<Row>(row => (row.Padding, row.Align) = (Padding.Sides(Inset), Align.Middle));
        pill.Object.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        return pill;
    }

    private static Label PutWords(Shape pill, Color color)
    {
        var words = pill.Object.PutLabel("Text", "", Device.IsTablet ? 16 : 12, 700);
        (words.Tint, words.Wraps, words.Stand) = (color, false, TextStand.Capitals);
        return words;
    }

    /// <summary>Adds a progress ring and returns its cover, which is reduced as the progress grows.</summary>
    internal static Picture PutRing(this SceneObject parent, float size)
    {
        var ring = Packaged.Load<Sprite>("pictures/progress-ring");
        var done = parent.Put<Picture>("Done", picture =>
        {
            picture.Sprite = ring;
            picture.Tint = ColorLibrary.Progress;
            picture.CatchesTouches = false;
        });
        done.Rect.Pin(new(0.5f), Vector2.Zero, new(size));
        var left = done.Object.Put<Picture>("Left", picture =>
        {
            picture.Sprite = ring;
            picture.Tint = ColorLibrary.Silver;
            picture.Style = PictureStyle.Filled;
            picture.FillFrom = FillFrom.RingCounterclockwise;
            picture.CatchesTouches = false;
        });
        left.Rect.Fill();
        return left;
    }
}
