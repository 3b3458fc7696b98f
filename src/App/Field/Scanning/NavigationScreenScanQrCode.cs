using System.Numerics;
using App.Sets;
using App.Sets.Links;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using Foundation.Logging;
using Foundation.Timing;

namespace App.Field.Scanning;

/// <summary>Scans the code on a set's box. The code is untrusted input, and is accepted only if it names an existing set.</summary>
public sealed class NavigationScreenScanQrCode : NavigationScreenCamera<ScreenParameter>
{
    /// <summary>In the camera's pixels.</summary>
    private const int ScanAreaSize = 350;

    /// <summary>Seconds between a code and the change of screen.</summary>
    private const int WaitToProgressTime = 2;

    /// <summary>Seconds after which an undetected code counts as out of sight.</summary>
    private const double SecondsUnseen = 2;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenScanQrCode>();
    private ContentIndex contents = null!;
    private IQrDecoder qrDecoder = null!;
    private UrlParser urlParser = null!;
    private TextureCutter textureCutter = null!;
    private IDelayedInvocation delay = null!;
    private bool isScanning;

    /// <summary>
    /// The code that was handled last. It is ignored until it has been out of sight: otherwise it would immediately reopen the screen that
    /// the user has just closed.
    /// </summary>
    private string answeredCode = "";
    private double unseen;

    [field: Designed] public UiRect ScanAreaIndicator { get; set; } = null!;
    [field: Designed] public ScanQrCodeNotification ScanQrCodeNotification { get; set; } = null!;
    [field: Designed] public QrCodePopupManager PopupManager { get; set; } = null!;

    /// <summary>True after a code was found, until the next screen opens; further codes are ignored.</summary>
    public bool IsDelayingScreenChange { get; private set; }

    private bool IsCurrent => NavigationController.CurrentScreenType == ScreenType;

    public void InjectDependencies(ContentIndex contents, IQrDecoder qrDecoder, UrlParser urlParser, TextureCutter textureCutter,
        IDelayedInvocation delay)
    {
        this.contents = contents;
        this.qrDecoder = qrDecoder;
        this.urlParser = urlParser;
        this.textureCutter = textureCutter;
        this.delay = delay;
    }

    public override void OnTransitionInStart()
    {
        ScanAreaIndicator.ExtraSize = CameraSize / new Vector2(Width, Height) * ScanAreaSize;
        isScanning = true;
        if (NavigationController.EnteredFromScreenType is not (UiScreenType.ScanQrCodeResult or UiScreenType.Popup)) answeredCode = "";
        StartCamera();
        IsDelayingScreenChange = false;
        ScanQrCodeNotification.ShowScanning();
    }

    public override void OnTransitionInEnd()
    {
        PopupManager.TryShowHelp();
        Look();
    }

    public override void Return()
    {
        if (IsDelayingScreenChange) return;
        NavigationController.ActivateView(UiScreenType.SetCatalogScreen);
        NavigationController.RequestChangeScreen(UiScreenType.SetCatalogScreen, TransitionConfigType.SlideOutToBottom,
            TransitionConfigType.None);
    }

    public override void OnCleanUp()
    {
        ScanQrCodeNotification.Stop();
        base.OnCleanUp();
    }

    protected override void Created() => qrDecoder.OnDecoded += OnScanCompleted;
    protected override void Destroyed() => qrDecoder.OnDecoded -= OnScanCompleted;

    protected override void EachFrame()
    {
        base.EachFrame();
        if (isScanning && IsCurrent) LookAgain();
    }

    protected override void Late()
    {
        if (!isScanning || !IsTransitionedIn || !IsCurrent || CameraTexture is not { IsPlaying: true }) return;
        if ((unseen += Clock.RealDelta) > SecondsUnseen) answeredCode = "";
        qrDecoder.Decode(GetCutout);
    }

    /// <summary>
    /// The visible part of the camera's picture, and at least 1.5 times the scan frame, as far as the picture is large enough.
    /// </summary>
    private Texture GetCutout()
    {
        var picture = CameraTexture!.Texture;
        var size = Vector2.Max(CameraSize, new(1.5f * ScanAreaSize));
        return textureCutter.Cut(picture, Math.Min((int)size.X, picture.Width), Math.Min((int)size.Y, picture.Height));
    }

    private void OnScanCompleted(string url)
    {
        // The last picture may be decoded after the user has left or the code has been found.
        if (!isScanning || !IsCurrent) return;
        unseen = 0;
        if (url == answeredCode) return;
        answeredCode = url;
        logger.Debug($"QR Code Scan complete. Url: {UrlParser.Shown(url)}.");
        var result = urlParser.ParseUrl(url);
        if (result.IsValid && contents.FindLast(result.ContentIdentifier) is { IsHidden: false })
        {
            logger.Debug("Url is valid.");
            ChangeScreenDelayed(result);
            return;
        }
        logger.Error($"Url is not valid. Error: {(result.IsValid ? "There is no such set" : result.ToString())}.");
        PopupManager.ShowWrongQrCodeScanned();
    }

    private void ChangeScreenDelayed(UrlParseResult result)
    {
        (IsDelayingScreenChange, isScanning) = (true, false);
        ScanQrCodeNotification.ShowDone();
        delay.Start(WaitToProgressTime, () => ChangeScreen(result));
    }

    private void ChangeScreen(UrlParseResult result)
    {
        if (!IsCurrent) return;
        if (result.ContentType == UrlContentType.FigureUpdate) NavigationController.GoToDeviceRoster();
        else
            NavigationController.RequestChangeScreen(UiScreenType.ScanQrCodeResult, TransitionConfigType.None,
                TransitionConfigType.PopupIn, new ScreenParameterScanQrCodeResult(result.ContentIdentifier));
    }
}

[Template("Screens/ScanQrCode", Label = NavigationView.ScreenTemplateLabel)]
internal static class ScanQrCodeTemplate
{
    /// <summary>The corners of a frame.</summary>
    public const string Frame =
        "M0.4 12 V5.4 A5 5 0 0 1 5.4 0.4 H12 M36 0.4 H42.6 A5 5 0 0 1 47.6 5.4 V12 M47.6 36 V42.6 A5 5 0 0 1 42.6 47.6 H36 "
        + "M12 47.6 H5.4 A5 5 0 0 1 0.4 42.6 V36";

    private const string Question = "M16 17 A8 8 0 1 1 27 24 Q24 26 24 30 M24 38 V38.1";

    internal static NavigationScreenScanQrCode Make()
    {
        var root = ScreenBuilding.New("ScanQrCode", "");
        root.Get<Shape>()!.Tint = ColorLibrary.Night;
        var view = Templates.Copy<CameraView>(root);
        var frame = new SceneObject("ScanArea", view.Object);
        frame.ChildIndex = view.Foreground.Object.ChildIndex; // below the cover of the camera view
        frame.Rect.Pin(new(0.5f), default, new(284));
        // A ring so wide that it darkens everything outside the frame.
        var shade = frame.Put<Shape>("Shade", shape =>
        {
            shape.Corners = Device.IsTablet ? 30 : 18;
            shape.Tint = Engine.Maths.Color.Clear;
            shape.CatchesTouches = false;
        });
        (shade.Ring, shade.RingColor) = (1000, ColorLibrary.Night.WithOpacity(0.26f));
        shade.Rect.Fill();
        frame.Put<LineIcon>("Corners", icon =>
        {
            icon.Path = Frame;
            icon.Tint = ColorLibrary.White;
            icon.Width = 1.4f;
            icon.CatchesTouches = false;
        }).Rect.Fill();

        var notification = Templates.Copy<ScanQrCodeNotification>(root);
        notification.Rect.Pin(new(0.5f, 1), new(0, Device.IsTablet ? -24 : -6), new(290, 64));
        var close = root.PutBackButton();
        (close.Object.Name, close.Content!.FindBelow<LineIcon>()!.Path) = ("Close", LineIcon.Cross);
        var help = root.PutBackButton();
        (help.Object.Name, help.Content!.FindBelow<LineIcon>()!.Path) = ("Help", Question);
        help.Rect.Pin(Vector2.One, new(-ScreenBuilding.Edge), help.Rect.ExtraSize);
        var animation = Templates.Copy<QrPopupAnimation>(root).Object;
        animation.Active = false;
        var popups = root.Add<QrCodePopupManager>(popups => popups.QrPopupAnimation = animation);
        return root.Add<NavigationScreenScanQrCode>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.ScanQrCode, "scan_qr_code");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 2);
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            screen.View = view;
            screen.ScanAreaIndicator = frame.Rect;
            screen.ScanQrCodeNotification = notification;
            screen.PopupManager = popups;
            popups.ScreenScanQrCode = screen;
            (close.TemplateClick, help.TemplateClick) = (screen.Return, popups.OpenHelp);
        });
    }
}
