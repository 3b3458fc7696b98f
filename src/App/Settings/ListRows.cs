using App.UI.Buttons;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.Settings;

/// <summary>White cards with a row for each item that grown-ups can read, open or change.</summary>
internal static class ListRows
{
    /// <summary>Icon of rows that open another page of the app.</summary>
    public const string Inside = "M18 11 L31 24 L18 37";

    /// <summary>Icon of rows that lead out of the app.</summary>
    public const string Outside = "M20 10 H12 A4 4 0 0 0 8 14 V36 A4 4 0 0 0 12 40 H34 A4 4 0 0 0 38 36 V28 M28 7 H41 V20 M41 7 L23 25";
    public const string Bin =
        "M8 13 H40 M18 13 V9 A2 2 0 0 1 20 7 H28 A2 2 0 0 1 30 9 V13 M12 13 L14 37 A4 4 0 0 0 18 41 H30 A4 4 0 0 0 34 37 L36 13 "
        + "M20 22 V32 M28 22 V32";
    public const string Again = "M40 24 A16 16 0 1 1 34 11.5 M36 5 V13 H28";

    private static readonly Color small = Color.Hex("5F5F5F");
    private static (float Height, float Inset, float Circle, float Icon, float Text, float Small) Sizes =>
        Device.IsTablet ? (68, 20, 44, 28, 20, 16) : (52, 12, 32, 20, 15, 12);

    /// <param name="Line">The whole row. It has a button if it can be tapped.</param>
    internal readonly record struct Row(SceneObject Line, Label Title, Label? Subtitle)
    {
        public Button Button => Line.Get<Button>()!;

        /// <summary>Leaves space for a switch or a button at the right end. Long texts shrink instead of running under it.</summary>
        public Row LeaveRoom(float width)
        {
            foreach (var text in (Label?[])[Title, Subtitle])
                if (text is not null) text.Rect.OffsetHigh = text.Rect.OffsetHigh with { X = -width };
            return this;
        }
    }

    /// <summary>Wide enough for an icon and a word in any language.</summary>
    public static float WordButton => Device.IsTablet ? 220 : 160;

    public static SceneObject PutListCard(this SceneObject column, string name)
    {
        var card = column.Put<Shape>(name, shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4)).Object;
        card.Add<Column>(column => (column.Padding, column.StretchesWidth) = (Padding.Sides(0, Device.IsTablet ? 8 : 4), true));
        return card;
    }

    /// <param name="end">
    /// The icon at the right end, which shows where a tap leads; null for a row that only informs or has its own button.
    /// </param>
    public static Row PutRow(this SceneObject card, string name, string icon, string title, string? subtitle = null, string? end = null)
    {
        var line = card.Put<Shape>(name, shape => (shape.Tint, shape.Corners) = (Color.Clear, 16)).Object;
        line.Add<SizeHints>(hints => (hints.Height, hints.MinHeight) = (Sizes.Height, Sizes.Height));
        var textAt = 2 * Sizes.Inset + Sizes.Circle;
        var border = line.Put<Shape>("Border", shape => (shape.Tint, shape.CatchesTouches) = (ColorLibrary.Silver, false));
        (border.Rect.AnchorLow, border.Rect.AnchorHigh) = (new(0, 1), new(1, 1));
        (border.Rect.OffsetLow, border.Rect.OffsetHigh) = (new(textAt, -1), new(-Sizes.Inset, 1));
        border.Object.Active = card.ChildCount > 1;
        var circle = line.Put<Shape>("Circle", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.PaleBlue;
            shape.CatchesTouches = false;
        });
        circle.Rect.Pin(new(0, 0.5f), new(Sizes.Inset, 0), new(Sizes.Circle));
        circle.Object.Put<LineIcon>("Icon", shown =>
        {
            shown.Path = icon;
            shown.Tint = ColorLibrary.DarkBlue;
        }).Rect.Pin(new(0.5f), default, new(Sizes.Icon));

        var heading = line.PutText("Title", title, Sizes.Text, 700);
        (heading.Stand, heading.Wraps, heading.SmallestSize) = (TextStand.Capitals, false, Sizes.Small);
        heading.Rect.Fill(textAt, subtitle is null ? 0 : Sizes.Height * 0.36f, Sizes.Inset + Sizes.Icon + 12, 0);
        Label? below = null;
        if (subtitle is not null)
        {
            below = subtitle.Length > 0 ? line.PutText("Subtitle", subtitle, Sizes.Small) : line.PutLabel("Subtitle", "", Sizes.Small);
            below.Tint = small;
            below.Stand = TextStand.Capitals;
            below.Wraps = false;
            below.SmallestSize = 10;
            below.Rect.Fill(textAt, 0, Sizes.Inset + Sizes.Icon + 12, Sizes.Height * 0.4f);
        }
        if (end is not null)
        {
            line.Put<LineIcon>("End", shown =>
            {
                shown.Path = end;
                shown.Tint = ColorLibrary.Blue;
                shown.CatchesTouches = false;
            }).Rect.Pin(new(1, 0.5f), new(-Sizes.Inset, 0), new(Sizes.Icon));
            line.Add<Button>();
            line.Add<PressShrink>();
            line.Add<ButtonAudio>();
        }
        return new(line, heading, below);
    }

    /// <summary>Draws a border above each visible row except the first.</summary>
    public static void ShowBorders(SceneObject card)
    {
        var isFirst = true;
        foreach (var line in card.Children)
        {
            if (!line.Active) continue;
            line.Child("Border")!.Active = !isFirst;
            isFirst = false;
        }
    }

    /// <summary>A button without background, with an icon and a word, at the right end of a row or card.</summary>
    public static Button PutWordButton(this SceneObject parent, string name, string icon, string term, Color tint)
    {
        var made = parent.Put<Shape>(name, shape => (shape.Tint, shape.Corners) = (Color.Clear, 16)).Object;
        made.Add<Engine.Layout.Row>(row => (row.Padding, row.Spacing, row.Align) = (Padding.Sides((int)Sizes.Inset), 8, Align.Right));
        made.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        made.Rect.Pin(new(1, 0.5f), default, new(100, Sizes.Height - 4));
        made.Put<LineIcon>("Icon", shown => (shown.Path, shown.Size, shown.Tint) = (icon, Sizes.Icon, tint));
        var word = made.PutText("Text", term, Sizes.Text, 700);
        (word.Tint, word.Wraps, word.Stand) = (tint, false, TextStand.Capitals);
        var button = made.Add<Button>();
        made.Add<PressShrink>();
        made.Add<ButtonAudio>();
        return button;
    }

    public static void Tint(this Button wordButton, Color tint)
    {
        foreach (var part in wordButton.Object.AllBelow<Element>(Inactive.Include))
            if (part is Label or LineIcon) part.Tint = tint;
    }
}
