using DesignSystem.Buttons;
using DesignSystem.Panels;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Chrome.Settings;

/// <summary>Shows a veil with one large button for each feature that can be switched on and off.</summary>
public sealed class SettingsPanelPresentation : Presentation
{
    private const double Fade = 0.3;

    private Tween? motion;

    public event Action<Feature>? FeatureClicked;
    public event Action? BackKeyPressed;

    [field: Designed] internal UiGroup Group { get; set; } = null!;
    [field: Designed] internal SceneObject Switches { get; set; } = null!;

    public override void Show(Action? onComplete = null) => Move(1, Fade, onComplete);
    public override void Hide(Action? onComplete = null) => Move(0, Fade, onComplete);
    public override void ShowImmediate() => Move(1, 0, null);
    public override void HideImmediate() => Move(0, 0, null);
    public override bool IsShowing() => Group.CatchesTouches;
    public override bool IsHidden() => !IsShowing();

    public void SetFeaturePanelActive(Feature feature, bool on)
    {
        if (Switches.Child($"{feature}") is { } found) found.Active = on;
    }

    public void SetFeatureState(Feature feature, bool on)
    {
        if (Switches.Child($"{feature}")?.Get<ConfigurableButton>() is not { } button) return;
        button.SetOptions(button.GetOptions() with
        {
            Style = on ? Types.ColorStyle.Accent : Types.ColorStyle.SecondaryOnWhite,
            Icon = (feature, on) switch
            {
                (Feature.Sfx, true) => Types.Icon.VolumeHigh,
                (Feature.Sfx, false) => Types.Icon.VolumeSlash,
                (_, true) => Types.Icon.MusicNote,
                (_, false) => Types.Icon.MusicNoteSlash,
            },
        });
    }

    protected override void EachFrame()
    {
        base.EachFrame();
        if (IsShowing() && Keys.TakeStroke(Key.Escape)) BackKeyPressed?.Invoke();
    }

    internal void Click(Feature feature) => FeatureClicked?.Invoke(feature);

    private void Move(float opacity, double seconds, Action? onComplete)
    {
        motion?.Kill();
        Group.CatchesTouches = Group.Usable = opacity > 0;
        if (seconds == 0)
        {
            Group.Opacity = opacity;
            return;
        }
        motion = Tween.To(() => Group.Opacity, value => Group.Opacity = value, opacity, seconds).On(this)
            .WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose);
        if (onComplete is not null) motion.WhenCompleted(onComplete);
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class SettingsPanelTemplate
{
    public static SettingsPanelPresentation Make()
    {
        var root = SceneObject.NewUi("SettingsPanel");
        root.Rect.Fill();
        root.Add<Canvas>();
        var group = root.Add<UiGroup>();
        root.Put<Shape>("Veil", static veil => veil.Tint = Colors.Overlay.Default).Rect.Fill();
        var card = root.Put<StylizedPanel>("Card", static card => card.SetRounding(BorderRadius.Xxl));
        var switches = card.Object;
        switches.Add<Row>(static row =>
        {
            row.Padding = new(Space.Around.Lg, Space.Around.Lg + 6, Space.Around.Lg, Space.Around.Lg);
            row.Spacing = Space.Between.Md;
            row.SizesWidth = false;
            row.SizesHeight = false;
        });
        switches.Add<FitContent>(static fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));
        var presentation = root.Add<SettingsPanelPresentation>(one => (one.Group, one.Switches) = (group, switches));
        foreach (var feature in new[] { Feature.Sfx, Feature.Music })
        {
            var options = new ButtonOptions { Size = Types.Size.XtraLarge, OverrideIconHeight = 64, FitMinWidth = false };
            ConfigurableButton.GenerateButton(options, $"{feature}", switches, () => presentation.Click(feature)).Rect.SetWidth(160);
        }
        return presentation;
    }
}
