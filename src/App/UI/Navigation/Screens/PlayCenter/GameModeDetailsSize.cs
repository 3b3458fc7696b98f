using System.Collections;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace App.UI.Navigation.Screens.PlayCenter;

/// <summary>Lets a page scroll only if it is longer than what is seen of it.</summary>
public sealed class GameModeDetailsSize : Component
{
    protected override void Enabled() => Run(Measure());

    private IEnumerator Measure()
    {
        yield return Wait.EndOfFrame; // texts and pictures have their sizes then
        var view = Get<ScrollView>()!;
        view.Upright = view.Content!.Rect.Height > view.Viewport.Rect.Height;
    }
}
