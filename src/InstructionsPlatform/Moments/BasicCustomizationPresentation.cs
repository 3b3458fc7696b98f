using System.Numerics;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using InstructionsPlatform.Agents;
using Button = Engine.Controls.Button;

namespace InstructionsPlatform.Moments;

/// <summary>
/// A card at the side with a picture of the step's next variant and a button that switches to it. A tap on the picture opens all
/// variants to choose from.
/// </summary>
public sealed class BasicCustomizationPresentation : Presentation
{
    private const double AppearSeconds = 0.25;

    private IDisposable? moving;
    private Tween? appearing;

    public event Action? PreviewClicked;
    public event Action? CycleClicked;
    public event Action<CustomizationOption>? CustomizationSelected;

    [field: Designed] internal ShowHideAnimator Preview { get; set; } = null!;
    [field: Designed] internal TexturePicture Picture { get; set; } = null!;
    [field: Designed] internal Button PictureButton { get; set; } = null!;
    [field: Designed] internal Button CycleButton { get; set; } = null!;
    [field: Designed] internal Row Thumbnails { get; set; } = null!;
    [field: Designed] internal UiGroup OptionsPanel { get; set; } = null!;

    public UiRect OptionsArea => OptionsPanel.Rect;
    public bool AreOptionsShown => OptionsPanel.Object.Active;

    public void SetPreview(AnyTexture texture) => Picture.Texture = texture;

    public void ShowPreview(bool immediate)
    {
        Preview.Object.Active = true;
        Slide(shown: true, immediate);
    }

    public void HidePreview(bool immediate)
    {
        if (Preview.Object.Active) Slide(shown: false, immediate);
    }

    public void ShowOptions(IReadOnlyCollection<CustomizationOption> options)
    {
        while (Thumbnails.Object.ChildCount > 0) Thumbnails.Object.Children[^1].DestroyNow();
        OptionsPanel.Object.Active = true;
        var (frame, corners) = Device.IsTablet ? (8, 32) : (6, 20);
        var width = (Thumbnails.Rect.Width - Thumbnails.Spacing * options.Count) / options.Count;
        foreach (var option in options)
        {
            var card = Thumbnails.Object.Put<Shape>($"View {option.Index}", shape =>
            {
                shape.Tint = Color.White;
                shape.Corners = corners;
                shape.Shadow = 8;
            });
            card.Rect.ExtraSize = new(width, width * option.SnapshotTexture.Height / option.SnapshotTexture.Width);
            BasicCustomizationTemplate.PutPicture(card.Object, frame, corners - frame).Texture = option.SnapshotTexture;
            card.Object.Add<Button>().SetClick(() => CustomizationSelected?.Invoke(option));
            card.Object.Add<PressShrink>();
        }
        Thumbnails.Rect.LayoutNow();
        appearing?.Kill();
        OptionsPanel.Opacity = 0;
        appearing = Tween.To(() => OptionsPanel.Opacity, value => OptionsPanel.Opacity = value, 1, AppearSeconds).On(this)
            .WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose);
    }

    public void HideOptions() => OptionsPanel.Object.Active = false;

    public override void Hide(Action? onComplete = null)
    {
        HidePreview(immediate: false);
        HideOptions();
        onComplete?.Invoke();
    }

    public override void HideImmediate()
    {
        HidePreview(immediate: true);
        HideOptions();
    }

    public override bool IsShowing() => Preview.Object.Active || AreOptionsShown;
    public override bool IsHidden() => !IsShowing();

    protected override void Created()
    {
        PictureButton.SetClick(() =>
        {
            PreviewClicked?.Invoke();
            TriggerHighRefreshRate(HighRefreshRateType.ThreeDimensional);
        });
        CycleButton.SetClick(() => CycleClicked?.Invoke());
        Preview.HideSequence = new Sequence()
            .Append(Preview.Rect.SlideTo(Preview.Rect.Position2 + new Vector2(Device.Points.X / 2, 0), 1).With(Ease.InOutQuad))
            .Keep().Paused();
    }

    private void Slide(bool shown, bool immediate)
    {
        moving?.Dispose(); // ends an interrupted movement
        moving = BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        var duration = immediate ? 0 : -1;
        if (shown) Preview.AnimateShow(moving.Dispose, duration);
        else Preview.AnimateHide(() =>
        {
            moving.Dispose();
            Preview.Object.Active = false;
        }, duration);
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class BasicCustomizationTemplate
{
    private const string TurnRound = "M10 22 A15 15 0 0 1 37 16 M38 6 V17 H27 M38 26 A15 15 0 0 1 11 32 M10 42 V31 H21";

    private static readonly Color ground = Color.Hex("DAECFB");

    public static BasicCustomizationPresentation Make()
    {
        var root = SceneObject.NewUi("BasicCustomization");
        root.Rect.Fill();
        root.Add<Canvas>();
        var isTablet = Device.IsTablet;
        var (inset, width, top) = isTablet ? (12, 200, 120) : (8, 132, 92);
        var height = (width - 2 * inset) * Device.Points.Y / Device.Points.X;
        var side = isTablet ? 72 : 48;
        var preview = root.Put<Shape>("Preview", static shape =>
        {
            shape.Tint = Color.White;
            shape.Corners = Device.IsTablet ? 32 : 24;
            shape.Shadow = 8;
        });
        preview.Rect.Pin(Vector2.One, new(-24, -top), new(width, height + side + 3 * inset));
        var picture = PutPicture(preview.Object, inset, 20);
        var holder = picture.Object.Parent!;
        holder.Rect.Fill(inset, side + 2 * inset, inset, inset);
        var cycle = preview.Object.Put<Shape>("Cycle", static shape => (shape.Tint, shape.Corners) = (Colors.Gray50, 20));
        cycle.Rect.Fill(inset, inset, inset, height + 2 * inset);
        cycle.Object.Put<LineIcon>("Icon", static icon =>
        {
            icon.Path = TurnRound;
            icon.Tint = Colors.OffBlack;
            icon.Size = Device.IsTablet ? 40 : 28;
            icon.CatchesTouches = false;
        })
            .Rect.Pin(new(0.5f), Vector2.Zero, new(isTablet ? 40 : 28));

        var options = new SceneObject("Options", root) { Active = false };
        options.Rect.Fill();
        var thumbnails = options.Put<Row>("Views", static row =>
        {
            row.Spacing = Device.IsTablet ? 24 : 12;
            row.Align = Align.Middle;
            row.SizesWidth = false;
            row.SizesHeight = false;
        });
        thumbnails.Rect.Fill(2 * thumbnails.Spacing, 0, 2 * thumbnails.Spacing, 0);
        foreach (var button in (SceneObject[])[holder, cycle.Object]) button.Add<PressShrink>();
        return root.Add<BasicCustomizationPresentation>(one =>
        {
            one.Preview = preview.Object.Add<ShowHideAnimator>();
            one.Picture = picture;
            one.PictureButton = holder.Add<Button>();
            one.CycleButton = cycle.Object.Add<Button>();
            (one.OptionsPanel, one.Thumbnails) = (options.Add<UiGroup>(), thumbnails);
        });
    }

    internal static TexturePicture PutPicture(SceneObject parent, float inset, float corners)
    {
        var holder = parent.Put<Shape>("Ground", shape => (shape.Tint, shape.Corners) = (ground, corners));
        holder.Rect.Fill(inset, inset, inset, inset);
        var picture = holder.Object.Put<TexturePicture>("Picture", static one => one.CatchesTouches = false);
        picture.Rect.Fill();
        return picture;
    }
}
