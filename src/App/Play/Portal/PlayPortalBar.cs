using App.UI.Navigation;
using App.UI.Navigation.Bars;
using App.UI.Texts;
using Engine.Layout;
using Engine.Objects;

namespace App.Play.Portal;

[Template("Bars/PlayPortalBar", Label = NavigationView.NavigationBarTemplateLabel)]
internal static class PlayPortalBar
{
    private static NavigationBarPlay Make()
    {
        var (bar, card) = BarCard.New(nameof(NavigationBarPlay), 0.5f, 0);
        card.Object.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (Padding.Sides(24), 12, Align.Middle));
        card.Object.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        BarCard.PutIcon(card.Object, "connect").Object.Add<SizeHints>(hints =>
        {
            hints.Width = BarCard.IconSize;
            hints.Height = BarCard.IconSize;
        });
        card.Object.PutText("Text", "MOSK_UI/Play Portal Prompt", 20, 700).Wraps = false;
        return bar.Add<NavigationBarPlay>(play => (play.BarType, play.TransitionInType, play.TransitionOutType) =
            (UiNavigationBarType.PlayPortalBar, TransitionConfigType.PlayPortalBarIn, TransitionConfigType.PlayPortalBarOut));
    }
}
