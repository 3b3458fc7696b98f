using System.Collections;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace App.Play.Centre;

/// <summary>Enables scrolling only if the page is longer than its visible part.</summary>
public sealed class GameModeDetailsSize : Component
{
    protected override void Enabled() => Run(Measure());

    private IEnumerator Measure()
    {
        yield return Wait.EndOfFrame; // texts and pictures have their final sizes then
        var view = Get<ScrollView>()!;
        view.Upright = view.Content!.Rect.Height > view.Viewport.Rect.Height;
    }
}
