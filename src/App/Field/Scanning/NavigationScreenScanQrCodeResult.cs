using App.Field.Catalogue;
using App.Sets;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;
using Engine.Time;

namespace App.Field.Scanning;

/// <summary>Opens the card of the set whose code was read.</summary>
public sealed class ScreenParameterScanQrCodeResult(string contentIdentifier) : ScreenParameter
{
    public string ContentIdentifier { get; } = contentIdentifier;
}

/// <summary>Shows the scanned set over the camera's picture; a tap adds it to the collection.</summary>
public sealed class NavigationScreenScanQrCodeResult : NavigationScreenGeneric<ScreenParameterScanQrCodeResult>
{
    private ContentIndex contents = null!;
    private CatalogCardView? resultCard;

    [field: Designed] public SceneObject ContentContainer { get; set; } = null!;

    public void InjectDependencies(ContentIndex contents) => this.contents = contents;

    public override void Return() =>
        Return(TransitionConfigType.Default, TransitionConfigType.Default);

    public override Task PrepareScreenAsync() => Frames.Until(() => resultCard is not { IsReady: false });

    public override void OnCleanUp()
    {
        resultCard?.Object.Destroy();
        resultCard = null;
    }

    protected override void SetSpecificParameters(ScreenParameterScanQrCodeResult? parameters)
    {
        if (parameters is null) return;
        OnCleanUp();
        if (contents.FindLast(parameters.ContentIdentifier) is not { } set) return;
        resultCard = Templates.Copy<CatalogCardView>(ContentContainer);
        resultCard.Rect.Pin(new(0.5f), default, CatalogCardTemplate.Size);
        resultCard.Object.Name = "ResultCard";
        resultCard.Show(set);
    }
}

[Template("Screens/ScanQrCodeResult", Label = NavigationView.ScreenTemplateLabel)]
internal static class ScanQrCodeResultTemplate
{
    internal static NavigationScreenScanQrCodeResult Make()
    {
        var root = ScreenBuilding.New("ScanQrCodeResult", "");
        root.Get<Shape>()!.Tint = ColorLibrary.Scrim;
        var holder = new SceneObject("Card", root);
        holder.Rect.Fill();
        holder.Place.LocalScale = new(Device.IsTablet ? 1.3f : 1.4f);
        var close = root.PutBackButton();
        (close.Object.Name, close.Content!.FindBelow<LineIcon>()!.Path) = ("Close", LineIcon.Cross);
        return root.Add<NavigationScreenScanQrCodeResult>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.ScanQrCodeResult, "scan_qr_code_result");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 4);
            screen.DefaultTransitionInType = TransitionConfigType.Appear;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            screen.ContentContainer = holder;
            close.TemplateClick = screen.Return;
        });
    }
}
