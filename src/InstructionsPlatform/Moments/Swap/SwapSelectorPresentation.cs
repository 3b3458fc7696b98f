using System.Numerics;
using DesignSystem.Buttons;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using Button = Engine.Controls.Button;

namespace InstructionsPlatform.Moments.Swap;

/// <summary>Shows a column of pictures and a button that starts the selected model.</summary>
public sealed class SwapSelectorPresentation : Presentation
{
    private const float Ratio = 4 / 3f;

    private readonly List<SwapCarrouselItem> items = [];

    public event Action? StartButtonPressed;
    public event Action? BackgroundButtonPressed;
    public event Action<string>? SwapConfigSelected;
    public event Action? BackKeyPressed;

    [field: Designed] internal ConfigurableButton StartButton { get; set; } = null!;
    [field: Designed] internal Button BackgroundButton { get; set; } = null!;
    [field: Designed] internal Shape Carrousel { get; set; } = null!;
    [field: Designed] internal ScrollView Scroller { get; set; } = null!;

    public (int Width, int Height) CarrouselItemSize
    {
        get
        {
            var width = Scroller.Content!.Rect.Width * Scroller.Content.Rect.WorldScale.X;
            return ((int)width, (int)(width / Ratio));
        }
    }

    public void SetCarrouselButtons(IReadOnlyList<(RenderTarget Picture, string Name)> configurations, int highlighted)
    {
        foreach (var (picture, name) in configurations)
        {
            var item = SwapCarrouselItem.Make(Scroller.Content!, name, picture, Scroller.Content!.Rect.Width / Ratio);
            item.Button.SetClick(() =>
            {
                Highlight(item);
                SwapConfigSelected?.Invoke(name);
            });
            items.Add(item);
        }
        Highlight(items[highlighted]);
    }

    public void ApplyCustomization(Color color) => Carrousel.Tint = color;

    public override void Show(Action? onComplete = null)
    {
        Object.Active = true;
        onComplete?.Invoke();
    }

    public override void Hide(Action? onComplete = null)
    {
        Object.Active = false;
        onComplete?.Invoke();
    }

    protected override void Created()
    {
        StartButton.OnClick += () => StartButtonPressed?.Invoke();
        BackgroundButton.SetClick(() => BackgroundButtonPressed?.Invoke());
    }

    protected override void Late()
    {
        if (Keys.TakeStroke(Key.Escape)) BackKeyPressed?.Invoke();
    }

    private void Highlight(SwapCarrouselItem chosen)
    {
        foreach (var item in items) item.IsHighlighted = item == chosen;
    }
}

/// <summary>One of the models. It owns its picture.</summary>
public sealed class SwapCarrouselItem : Component
{
    private static readonly Color lit = Color.White.WithOpacity(200 / 255f), unlit = Color.White.WithOpacity(64 / 255f);

    [field: Designed] internal Shape Ground { get; set; } = null!;
    [field: Designed] internal Button Button { get; set; } = null!;
    [field: Designed] internal TexturePicture Picture { get; set; } = null!;

    public bool IsHighlighted { set => Ground.Tint = value ? lit : unlit; }

    protected override void Destroyed() => Picture.Texture?.Dispose();

    internal static SwapCarrouselItem Make(SceneObject parent, string name, RenderTarget picture, float height)
    {
        var ground = parent.Put<Shape>(name, static shape => shape.Corners = 24);
        ground.Object.Add<SizeHints>(hints => hints.Height = height);
        var shown = ground.Object.Put<TexturePicture>("Picture", one => (one.Texture, one.CatchesTouches) = (picture, false));
        shown.Rect.Fill(8, 8, 8, 8);
        var button = ground.Object.Add<Button>();
        ground.Object.Add<PressShrink>();
        return ground.Object.Add<SwapCarrouselItem>(item => (item.Ground, item.Button, item.Picture) = (ground, button, shown));
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class SwapSelectorTemplate
{
    public static SwapSelectorPresentation Make()
    {
        var root = SceneObject.NewUi("SwapSelector");
        root.Rect.Fill();
        root.Add<Canvas>();
        var background = root.Put<Shape>("Background", static shape => shape.Tint = Color.Clear);
        background.Rect.Fill();

        var width = Device.Points.X / 4;
        var panel = root.Put<Shape>("Carrousel");
        panel.Rect.AnchorLow = Vector2.Zero;
        panel.Rect.AnchorHigh = Vector2.UnitY;
        panel.Rect.OffsetLow = Vector2.Zero;
        panel.Rect.OffsetHigh = new(width, 0);
        var scroller = panel.Object.PutScrollView("Models");
        scroller.Rect.Fill(16, 16, 16, 16);
        scroller.Content!.Get<Column>()!.Spacing = 16;

        var safe = new SceneObject("Safe", root);
        safe.Rect.Fill();
        safe.Add<TessaroMarginSafeZoneComponent>();
        var look = new ButtonOptions
        {
            Size = Types.Size.Large,
            AutoSizeWithBreakpoints = true,
            Style = Types.ColorStyle.Primary,
            Icon = Types.Icon.ArrowRight,
            HasPadding = false,
        };
        var start = ConfigurableButton.GenerateButton(look, "Start", safe);
        start.Rect.Pin(Vector2.UnitX, Vector2.Zero, new(TessaroResources.GetButtonSize(look.GetSize())));
        return root.Add<SwapSelectorPresentation>(one =>
        {
            one.BackgroundButton = background.Object.Add<Button>();
            one.Carrousel = panel;
            one.Scroller = scroller;
            one.StartButton = start;
        });
    }
}
