/*
 * Builds one recap card: a framed picture of the event above a strip with what it brought. The
 * recap screen calls Put both for the cards from the portal and for the summary, with different
 * sizes. The event's name picks the sprite and, by its beginning, the colour of the frame, so
 * renaming an event changes both.
 */
using System.Globalization;
using App.Play;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Navigation.Screens.LevelRecap;

/// <summary>A card with what a figure met, and what it brought.</summary>
internal static class RecapElement
{
    /// <summary>
    /// The first prefix that fits wins, so a longer prefix has to stand before a shorter one that
    /// begins it.
    /// </summary>
    private static readonly (string Prefix, Color Ground)[] grounds =
    [
        ("Platform", Color.Hex("D8EEFA")), ("Enemy", Color.Hex("FFF0D1")), ("HiddenGem", Color.Hex("EDE4FB")), ("Friend", Color.Hex("FBE3EC")),
        ("Gesture", Color.Hex("DDF2E2")), ("Color", Color.Hex("F5F5F5")), ("Race", Color.Hex("FFE3CC")),
    ];

    /// <param name="scale">1 on a tablet.</param>
    public static SceneObject Put(SceneObject parent, RecapGameEvent told, float width, float height, float scale)
    {
        var (inset, radius) = (12 * scale, 24 * scale);
        var card = new SceneObject(told.GameEvent.ToString(), parent);
        card.Add<SizeHints>(hints => (hints.Width, hints.Height) = (width, height));
        // The size is set twice: the hints serve a card in a row, this one a card that the screen
        // places by hand.
        card.Rect.ExtraSize = new(width, height);
        if (told.IsStacked)
        {
            // Put in before the ground so that it lies behind, and it sticks out 10 at the bottom
            // to look like a second card.
            var behind = card.Put<Shape>("Stacked", shape => (shape.Corners, shape.Tint, shape.Shadow) = (radius, Color.Hex("D5E4EF"), 4 * scale));
            behind.Rect.Fill(14 * scale, -10 * scale, 14 * scale, 14 * scale);
        }
        card.Put<Shape>("Ground", shape => (shape.Corners, shape.Shadow) = (radius, 4 * scale)).Rect.Fill();
        // The strip takes 0.24 of the height, about 52 of 216, and the frame begins above it.
        var below = height * 0.24f;
        var frame = card.Put<Shape>("Frame", shape => (shape.Corners, shape.Tint) = (16 * scale, GroundOf(told))).Object;
        frame.Rect.Fill(inset, below, inset, inset);
        // An event without a sprite of its own shows the coin.
        var picture = frame.Put<Picture>("Picture", shown => (shown.Sprite, shown.KeepsAspect) = (Packaged.Load<Sprite>(told.GameEvent.ToString()) ?? Packaged.Load<Sprite>("pictures/coin"), true));
        picture.Rect.Fill(inset, inset, inset, inset);

        var details = new SceneObject("Details", card);
        details.Rect.Fill();
        (details.Rect.AnchorHigh, details.Rect.ExtraSize, details.Rect.Position2) = (new(1, 0), new(0, below), new(0, below / 2));
        details.Add<Row>(row => (row.Spacing, row.Align) = (8 * scale, Align.Middle));
        // Extra seconds take the place of the coin. Otherwise the coin stands alone, with a count
        // only from 2 upwards.
        if (SecondsOf(told.CustomBlockSetting) is { } seconds) Text($"+{seconds} s");
        else
        {
            var side = below * 0.52f;
            details.Put<Picture>("Coin", coin => coin.Sprite = Packaged.Load<Sprite>("pictures/coin")).Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (side, side));
            if (told.Coins > 1) Text(string.Create(CultureInfo.InvariantCulture, $"x{told.Coins}"));
        }
        // Comes last, so that it reaches all the elements made above.
        foreach (var element in card.AllBelow<Element>(Inactive.Include)) element.CatchesTouches = false;
        return card;

        void Text(string text)
        {
            var label = details.PutLabel("Count", text, below * 0.36f, 700);
            (label.Tint, label.Wraps, label.Stand) = (ColorLibrary.AlmostBlack, false, TextStand.Capitals);
        }
    }

    /// <summary>
    /// When nothing fits, Find returns an empty pair whose Prefix is null, and the default colour
    /// is used.
    /// </summary>
    private static Color GroundOf(RecapGameEvent told) =>
        Array.Find(grounds, ground => told.GameEvent.ToString().StartsWith(ground.Prefix, StringComparison.Ordinal)) is { Prefix: not null } known ? known.Ground : Color.Hex("FFF0D1");

    /// <summary>
    /// Null means that the block adds no time, and the card then shows coins.
    /// </summary>
    private static int? SecondsOf(CustomBlockSetting setting) => setting switch
    {
        CustomBlockSetting.Add10Seconds => 10,
        CustomBlockSetting.Add15Seconds => 15,
        CustomBlockSetting.Add30Seconds => 30,
        _ => null,
    };
}
