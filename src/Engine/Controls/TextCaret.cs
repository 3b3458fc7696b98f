using System.Numerics;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using SkiaSharp;

namespace Engine.Controls;

/// <summary>Draws the blinking caret and the selection of a <see cref="TextInput"/>.</summary>
internal sealed class TextCaret : Element
{
    public const float Width = 2;
    private const double Blink = 0.5;
    private float at, from, to;
    private double shownSince;
    private bool isDark;

    public static TextCaret Make(Label label)
    {
        var made = new SceneObject("Caret", label.Object);
        made.Rect.Fill();
        made.Active = false;
        return made.Add<TextCaret>(caret => caret.CatchesTouches = false);
    }

    public void Show(float at, float from, float to)
    {
        (this.at, this.from, this.to) = (at, from, to);
        shownSince = Clock.RealNow;
        Redraw.Ask();
    }

    protected override void EachFrame()
    {
        var dark = (Clock.RealNow - shownSince) % (2 * Blink) < Blink;
        if (dark == isDark) return;
        isDark = dark;
        Redraw.Ask();
    }

    protected internal override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        var (top, height) = (size.Y / 2 - 14, 28f);
        if (from < to) canvas.DrawRect(from, top, to - from, height, Paints.Fill(Look.Now.Focus, opacity * 0.25f));
        else if ((Clock.RealNow - shownSince) % (2 * Blink) < Blink)
            canvas.DrawRect(at, top, Width, height, Paints.Fill(Look.Now.Focus, opacity));
    }
}
