using System.Numerics;
using App.Figures.Pictures;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Bars;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.Figures.Bar;

[Template("Bars/TovanBar", Label = NavigationView.NavigationBarTemplateLabel)]
internal static class FigureBar
{
    private const int Seats = 2;

    /// <summary>How far a figure rises above the card.</summary>
    private const float Rise = 80;
    private const float BubbleGap = 8, BubbleHeight = 40;

    /// <summary>The left edge of a bubble that does not cover the heads of two figures.</summary>
    private const float BesideFigures = 240;

    internal static NavigationDrumbo Make()
    {
        var (bar, card) = BarCard.New(nameof(NavigationDrumbo), 0, Device.IsTablet ? 252 : 194);
        var content = BarCard.PutContent(card.Object);
        var edge = content.Put<Shape>("Seats", shape =>
        {
            shape.Corners = Corners.Bottom(BarCard.Corner);
            shape.Tint = Color.Clear;
            shape.CatchesTouches = false;
        });
        edge.Rect.Fill(0, 0, 0, -Rise);
        edge.Object.Add<Mask>();
        var seats = Enumerable.Range(0, Seats).Select(place => PutSeat(content, edge.Object, place)).ToArray();
        BarCard.PutIcon(content, "gear").Rect.Pin(new(1, 0.5f), new(-16, 0), new(BarCard.IconSize));

        var button = card.Object.Add<Button>();
        card.Object.Add<ButtonAudio>().Type = ButtonAudio.AudioType.TovanButton;
        var prompt = Device.IsTablet ? PutPrompt(bar) : PutSmallPrompt(bar);
        return bar.Add<NavigationDrumbo>(drumbo =>
        {
            drumbo.BarType = UiNavigationBarType.TovanBar;
            drumbo.TransitionInType = TransitionConfigType.TovanBarIn;
            drumbo.TransitionOutType = TransitionConfigType.TovanBarOut;
            (drumbo.DrumboButton, drumbo.DrumboFigures, drumbo.ConnectionPrompt) = (button, seats, prompt);
        });
    }

    private static DrumboFigure PutSeat(SceneObject card, SceneObject edge, int place)
    {
        var (size, left, step, below) = Device.IsTablet ? (124f, -1f, 82f, 3f) : (88f, 6f, 60f, 5f);
        var seat = new SceneObject("Seat" + (place + 1), edge);
        seat.Rect.Pin(Vector2.Zero, new(left + place * step, below), new(size));
        var container = seat.Put<Picture>("Figure", picture => picture.CatchesTouches = false);
        container.Rect.Fill();
        var selector = container.Object.Add<FigureImageSelector>();

        var iconSize = BarCard.IconSize;
        var sign = FigureCustomIcon.Put(card, iconSize);
        sign.Rect.Pin(Vector2.Zero, Device.IsTablet ? new(73 + place * step, 4) : new(57 + place * step, 4), new(iconSize));
        return seat.Add<DrumboFigure>(figure =>
        {
            figure.Container = container.Rect;
            figure.FigureImageSelector = selector;
            figure.FigureCustomIcon = sign;
        });
    }

    /// <summary>A speech bubble above the free places, low enough not to cover the screen's content.</summary>
    private static ConnectionPrompt PutPrompt(SceneObject bar)
    {
        var bubble = bar.Put<Shape>("ConnectionPrompt", shape =>
        {
            shape.Corners = 16;
            shape.Tint = ColorLibrary.Blue;
            shape.Shadow = 4;
        }).Object;
        bubble.Active = false; // hidden until its width is known
        bubble.Rect.Pin(Vector2.Zero, new(BarCard.Edge, BarCard.Edge + BarCard.Height + BubbleGap), new(BubbleHeight));
        var (above, beside) = (new SceneObject("AboveSeats", bubble), new SceneObject("BesideFigure", bubble));
        above.Rect.Fill();
        beside.Rect.Fill();
        PutTail(above).Pin(new(0, 0), new(40, -12), new(28, 14));
        var aside = PutTail(beside);
        aside.Pin(new(0, 0.5f), new(-5, 0), new(28, 14));
        aside.Pivot = new(0.5f);
        aside.LocalRotation = Turn.FromAngles(0, 0, -90);
        // Behind the bubble, where connected figures will appear.
        var seats = above.Put<Picture>("FreeSeats", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/free-seats");
            picture.CatchesTouches = false;
        });
        var size = BarCard.Height - 16;
        seats.Rect.Pin(Vector2.Zero, new(16, 8 - BarCard.Height - BubbleGap), new(2 * size, size));
        var text = BarCard.PutContent(bubble).PutText("Text", ConnectionPrompt.Term, 18, 700);
        text.Tint = ColorLibrary.White;
        text.Align = TextAlign.Centre;
        text.Wraps = false;
        text.Stand = TextStand.Capitals;
        text.Rect.Fill();
        var button = bubble.Add<Button>();
        button.WidenTouch(new(BubbleHeight));
        bubble.Add<ButtonAudio>().Type = ButtonAudio.AudioType.ConnectButton;
        return bubble.Add<ConnectionPrompt>(prompt =>
        {
            prompt.ShortcutButton = button;
            prompt.ConnectPromptText = text;
            (prompt.AboveSeats, prompt.BesideFigure) = (above, beside);
            (prompt.LeftAboveSeats, prompt.LeftBesideFigure) = (BarCard.Edge, BesideFigures);
        });

        static UiRect PutTail(SceneObject at) => at.Put<Picture>("Tail", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("icons/bubble-tail");
            picture.Tint = ColorLibrary.Blue;
        }).Rect;
    }

    /// <summary>On phones the names of the sets stand above the bar, so the words are placed on the free places themselves.</summary>
    private static ConnectionPrompt PutSmallPrompt(SceneObject bar)
    {
        const int inset = 8, width = 128;
        var bubble = bar.Put<Shape>("ConnectionPrompt", shape =>
        {
            shape.Corners = BarCard.Corner - inset / 2f;
            shape.Tint = ColorLibrary.Blue;
        }).Object;
        bubble.Active = false;
        bubble.Rect.Pin(Vector2.Zero, new(BarCard.Edge + inset), new(width, BarCard.Height - 2 * inset));
        var text = bubble.PutText("Text", ConnectionPrompt.Term, 15, 700);
        text.Tint = ColorLibrary.White;
        text.Align = TextAlign.Centre;
        text.SmallestSize = 11;
        text.LineSpacing = 0.85f;
        text.Rect.Fill(inset, 2, inset, 2);
        var button = bubble.Add<Button>();
        bubble.Add<ButtonAudio>().Type = ButtonAudio.AudioType.ConnectButton;
        return bubble.Add<ConnectionPrompt>(prompt =>
        {
            prompt.ShortcutButton = button;
            prompt.ConnectPromptText = text;
            prompt.FollowsText = false;
            prompt.LeftAboveSeats = prompt.LeftBesideFigure = BarCard.Edge + inset;
        });
    }
}
