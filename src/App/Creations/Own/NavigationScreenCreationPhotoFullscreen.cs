using App.Play;
using App.Play.Recap;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Foundation.Logging;

namespace App.Creations.Own;

/// <summary>Shows only a photo. A tap returns.</summary>
public sealed class NavigationScreenCreationPhotoFullscreen : NavigationScreenGeneric<ScreenParameterCreationPhotoFullscreen>
{
    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenCreationPhotoFullscreen>();
    private IPlayLauncher playLauncher = null!;
    private ScreenParameterCreationPhotoFullscreen screenParameter = new()
    {
        IsFromRemoteContent = true,
        ReturnScreenType = UiScreenType.FieldUi,
    };

    [field: Designed] public TexturePicture PhotoTarget { get; set; } = null!;
    [field: Designed] public KeepAspect AspectRatioFitter { get; set; } = null!;

    /// <summary>The photo belongs to the screen below, which lets go of it when a link leads away from both.</summary>
    public override bool CanComeBack => PhotoTarget.Texture is not null;

    public void InjectDependencies(IPlayLauncher playLauncher) => this.playLauncher = playLauncher;

    public override void OnTransitionInStart()
    {
        if (screenParameter.IsEditable)
            playLauncher.Activate(screenParameter.PlayLoopContext with { IsPlayFromCreation = true, IsRace = false });
        else if (!screenParameter.IsFromRemoteContent) playLauncher.Activate(new(UiScreenType.Community));
    }

    public override void OnTransitionOutStart()
    {
        if (!screenParameter.IsFromRemoteContent) playLauncher.Deactivate();
    }

    public override void Return() => NavigationController.RequestChangeScreen<ScreenParameter>(screenParameter.ReturnScreenType,
        TransitionConfigType.FullScreenPhotoOut, TransitionConfigType.None,
        screenParameter.ScreenParameterUserCreation
            ?? (ScreenParameter)new ScreenParameterSaveCreation
            {
                PlayLoopContext = screenParameter.PlayLoopContext,
                IsEditable = screenParameter.IsEditable,
            });

    public override void OnCleanUp() => PhotoTarget.Texture = null;

    protected override void SetSpecificParameters(ScreenParameterCreationPhotoFullscreen? parameters)
    {
        if (parameters?.Texture is not { } texture)
        {
            logger.Error("Missing texture for full screen image!");
            return;
        }
        screenParameter = parameters;
        (PhotoTarget.Texture, AspectRatioFitter.Ratio) = (texture, (float)texture.Width / texture.Height);
    }
}

[Template("Screens/MyCreationPhotoFullScreen", Label = NavigationView.ScreenTemplateLabel)]
internal static class CreationPhotoFullscreenTemplate
{
    internal static NavigationScreenCreationPhotoFullscreen Make()
    {
        var root = ScreenBuilding.New("PhotoFullScreen", "");
        root.Get<Shape>()!.Tint = ColorLibrary.Night;
        var photo = root.Put<TexturePicture>("Photo", picture => picture.CatchesTouches = false);
        var aspect = photo.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Inside, 16f / 9));
        var close = root.PutBackButton(LineIcon.Cross);
        close.Object.Name = "Close";
        var everywhere = root.Add<Button>();
        root.Add<ButtonAudio>();
        return root.Add<NavigationScreenCreationPhotoFullscreen>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.MyCreationPhotoFullScreen, "");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 6);
            screen.DefaultTransitionInType = TransitionConfigType.FullScreenPhotoIn;
            screen.DefaultTransitionOutType = TransitionConfigType.FullScreenPhotoOut;
            (screen.PhotoTarget, screen.AspectRatioFitter) = (photo, aspect);
            (close.TemplateClick, everywhere.TemplateClick) = (screen.Return, screen.Return);
        });
    }
}
