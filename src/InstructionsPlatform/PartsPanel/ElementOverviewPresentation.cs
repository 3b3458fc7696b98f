using System.Numerics;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Steps;
using UiTools.Display;

namespace InstructionsPlatform.PartsPanel;

/// <summary>
/// The panel at the left edge; all measures are in points. The layout follows from the panel's width: when it is narrower than
/// the column, the column slides out of the screen; when it is wider, the parts leave the column and come into
/// the large view one after another.
/// </summary>
public sealed class ElementOverviewPresentation : Presentation
{
    /// <summary>The width of the open column as a fraction of the screen's width, without the margin.</summary>
    private const float OpenPart = 0.18f;
    private const double TransitionDuration = 0.33;

    private const float WideFrom = 0.5f;

    private static readonly Curve columnAlpha = new(new(0.05f, 0), new(0.16f, 1), new(0.24f, 1), new(0.36f, 0));

    private DisplayMargins margins;
    private Sequence? moving;
    private float width = float.NaN, edge;
    private bool showsBricks = true, hasBadges = true, passesColumn;

    /// <summary>Raised with the panel's width as a fraction of the screen's width.</summary>
    public event Action<float>? OnContentResize;

    [field: Designed] internal SlideField Panel { get; set; } = null!;
    [field: Designed] internal SlideField Edge { get; set; } = null!;
    [field: Designed] internal Shape Face { get; set; } = null!;
    [field: Designed] internal Shape EdgeFace { get; set; } = null!;
    [field: Designed] internal Shape Handle { get; set; } = null!;
    [field: Designed] internal UiGroup OpenGrip { get; set; } = null!;
    [field: Designed] internal UiGroup CollapsedGrip { get; set; } = null!;
    [field: Designed] internal UiGroup Badges { get; set; } = null!;
    [field: Designed] internal UiGroup Bricks { get; set; } = null!;
    [field: Designed] internal UiRectHolder ContentAnchor { get; set; } = null!;

    public BricksWidgetPresentation BricksWidget => field ??= Bricks.Get<BricksWidgetPresentation>()!;
    public UiRect BadgesArea => Badges.Rect;

    /// <summary>The position in the scene beside the panel, where other elements may start.</summary>
    public Vector2 AnchorPosition => new(ContentAnchor.Rect.Position.X, ContentAnchor.Rect.Position.Y);

    /// <summary>Whether the panel covers more than half of the screen.</summary>
    public bool IsWide => PartOfScreen > WideFrom;

    private static Sizes Now => DisplayUtility.IsTablet() ? Sizes.Tablet : Sizes.Phone;
    private static float ScreenWidth => Device.Points.X;

    /// <summary>The position of the panel's right edge in pixels.</summary>
    internal float EdgePixel => width * Device.Density;
    private float PartOfScreen => width / ScreenWidth;
    private float OpenWidth => margins.Left + OpenPart * ScreenWidth;

    /// <summary>The right edge of the open column in points, whatever the panel's present state is.</summary>
    public static float ComputePaddingOffset() => GetMargins().Left + OpenPart * ScreenWidth;

    /// <summary>The right edge of the open column in pixels.</summary>
    public static float GetCameraPadding() => ComputePaddingOffset() * DisplayUtility.GetDisplayScaleFactor();

    public void SetFranchiseColor(Color panel, Color edge)
    {
        (Face.Tint, Handle.Tint, EdgeFace.Tint) = (panel.WithOpacity(1), panel.WithOpacity(1), edge.WithOpacity(1));
        Face.ShadowColor = Handle.ShadowColor = Colors.Shadow;
    }

    /// <param name="parts">If there are no parts, the panel is emptied.</param>
    internal void SetElementsData(PartsOfStep parts, bool showBricks, BiStep step)
    {
        BricksWidget.ShowBrickGroups(parts.Entries, step, parts.View);
        showsBricks = showBricks;
        if (showBricks) BricksWidget.AnimateElementsIn();
    }

    public void TransitionTo(ElementOverviewState state, bool instant, Action? onComplete)
    {
        moving?.Kill();
        // What a hidden panel still holds must not flash up on the way: the new parts come in with the large view.
        passesColumn = state == ElementOverviewState.Fullscreen && Bricks.Opacity == 0;
        BricksWidget.IsSeen = state is ElementOverviewState.Open or ElementOverviewState.Fullscreen;
        BricksWidget.SetElementsInteractable(false);
        if (BricksWidget.IsSeen)
        {
            BricksWidget.ResetBrickRotations();
            BricksWidget.RenderBricks();
        }
        var target = state switch
        {
            ElementOverviewState.Collapsed => margins.Left + 8,
            ElementOverviewState.Open => OpenWidth,
            ElementOverviewState.Fullscreen => ScreenWidth,
            _ => -0.1f * ScreenWidth,
        };
        var isLarge = state == ElementOverviewState.Fullscreen;
        var request = BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        moving = new Sequence();
        moving.Append(Tween.To(() => width, SetPanelWidth, target, TransitionDuration).With(Ease.InOutCubic));
        moving.Insert(isLarge ? TransitionDuration : 0,
            Tween.To(() => edge, SetEdge, isLarge ? Now.Edge : 0, TransitionDuration).With(Ease.OutCubic));
        moving.In(MotionPhase.Late).On(this).WhenEnded(request.Dispose).WhenCompleted(() =>
        {
            showsBricks = true;
            SetPanelWidth(target);
            ShowBricks();
            BricksWidget.SetElementsInteractable(isLarge);
            onComplete?.Invoke();
        });
        if (instant) moving.CompleteAll();
    }

    public bool InStateTransition() => moving is { IsActive: true };

    /// <summary>Moves the panel's edge with the finger.</summary>
    public void SlidePanelTo(float partOfScreen)
    {
        moving?.Kill();
        if (!BricksWidget.IsSeen) BricksWidget.RenderBricks();
        BricksWidget.IsSeen = true;
        SetPanelWidth(partOfScreen * ScreenWidth);
    }

    /// <summary>Moves the edge of the large view when the user starts to drag it.</summary>
    public void SlideFullscreenHandle()
    {
        moving?.Kill();
        moving = new Sequence().Append(Tween.To(() => edge, SetEdge, Now.Edge + 24, TransitionDuration).With(Ease.OutCubic));
        moving.On(this);
    }

    /// <summary>Sets whether bag numbers are shown, for which the parts need to leave room.</summary>
    internal void SetHasBadges(bool has)
    {
        if (hasBadges == has) return;
        hasBadges = has;
        LayOut();
    }

    protected override void Created()
    {
        margins = GetMargins();
        BricksWidget.OnNeedsRefresh = () => TriggerHighRefreshRate(HighRefreshRateType.TwoDimensional);
        SetPanelWidth(0);
        SetEdge(0);
    }

    protected override void UpdateLayout()
    {
        margins = GetMargins();
        ZEKOLogger.LogDebug(ZORVPlatformLogCategories.EOP,
            $"Orientation changed to {Device.Orientation}\nMargins: {margins}\nSafeArea: {DisplayUtility.GetSafeAreasAsPoints()}");
        LayOut();
    }

    private static DisplayMargins GetMargins()
    {
        var (wanted, safe) = (Margin.GetDisplayMargins(Device.Orientation), DisplayUtility.GetSafeAreasAsPoints());
        return new(MathF.Max(wanted.Top, safe.Top), MathF.Max(wanted.Left, safe.Left), MathF.Max(wanted.Right, safe.Right),
            MathF.Max(wanted.Bottom, safe.Bottom));
    }

    private void SetPanelWidth(float value)
    {
        if (value == width) return;
        width = value;
        LayOut();
        TriggerHighRefreshRate(HighRefreshRateType.TwoDimensional);
        OnContentResize?.Invoke(PartOfScreen);
    }

    private void SetEdge(float value)
    {
        edge = value;
        LayOut();
    }

    private void LayOut()
    {
        if (float.IsNaN(width)) return;
        var sizes = Now;
        var open = OpenWidth;
        var part = PartOfScreen;
        var isWide = IsWide;
        var panel = Panel.Rect;
        (panel.AnchorLow, panel.AnchorHigh) = (Vector2.Zero, Vector2.UnitY);
        panel.OffsetLow = new(MathF.Min(0, width - open), StepNavigationPresentation.ComputeNavigationButtonsOffset() + sizes.AboveBar);
        panel.OffsetHigh = new(width, 0);

        Face.Rect.Fill(right: edge);
        Face.Corners = new(0, 0, sizes.Corner, 0);
        Edge.Rect.Fill(left: panel.Width - edge);
        EdgeFace.Rect.Fill(left: -sizes.Corner);
        Edge.Object.Active = edge > 0;

        Handle.Rect.Pin(new(1, 0.5f), new(sizes.Handle.X, 0), sizes.Handle);
        Handle.Object.Active = part < 0.9f;
        OpenGrip.Opacity = part * 33.333332f - 5;
        CollapsedGrip.Opacity = 1 - OpenGrip.Opacity;

        var badges = hasBadges ? sizes.Badge : 0;
        var column = open - margins.Left - sizes.Right;
        Badges.Rect.Pin(new(0, 1), new(margins.Left, -margins.Top), new(isWide ? sizes.WideBadges : column, badges));
        Badges.Opacity = (part - 0.09f) / 0.09f;
        var bricks = Bricks.Rect;
        if (isWide)
        {
            // The parts are anchored to the panel's right edge and move in with it.
            var left = margins.Left + (badges > 0 ? sizes.WideBadges + sizes.WideGap : 0);
            var room = ScreenWidth - left - sizes.Edge - margins.Right;
            (bricks.AnchorLow, bricks.AnchorHigh) = (Vector2.UnitX, Vector2.One);
            bricks.OffsetLow = new(-sizes.Edge - margins.Right - room, sizes.Bottom);
            bricks.OffsetHigh = new(-sizes.Edge - margins.Right, -margins.Top);
        }
        else
        {
            (bricks.AnchorLow, bricks.AnchorHigh) = (Vector2.Zero, Vector2.UnitY);
            bricks.OffsetLow = new(margins.Left, sizes.Bottom);
            bricks.OffsetHigh = new(margins.Left + column, -margins.Top - (badges > 0 ? badges + sizes.Gap : 0));
        }
        BricksWidget.SetWide(isWide);
        BricksWidget.RefreshElements(forceRefresh: false);
        ShowBricks();
        ContentAnchor.Rect.Pin(Vector2.One, new(sizes.Handle.X + 18, 0), Vector2.Zero);
    }

    private void ShowBricks()
    {
        var alpha = IsWide ? 1 : passesColumn ? 0 : columnAlpha.At(PartOfScreen);
        showsBricks |= IsWide || alpha > Bricks.Opacity;
        Bricks.Opacity = showsBricks ? alpha : 0;
        BricksWidget.SetAnimationProgress(IsWide ? (PartOfScreen - WideFrom) / (1 - WideFrom) : 1);
    }

    /// <param name="Right">The distance between the column's parts and the panel's edge.</param>
    /// <param name="Bottom">The distance between the column's parts and the panel's lower edge.</param>
    /// <param name="AboveBar">The distance between the panel and the buttons of the bar.</param>
    /// <param name="Edge">The width of the strip beside the large view through which the model is visible.</param>
    private sealed record Sizes(float Right, float Bottom, float Gap, float WideGap, float Badge, float WideBadges, float AboveBar,
        float Edge, float Corner, Vector2 Handle)
    {
        public static readonly Sizes Tablet = new(24, 24, 16, 24, 72, 132, 16, 48, 44, new(20, 96)),
            Phone = new(20, 13, 8, 12, 54, 104, 8, 64, 32, new(16, 64));
    }
}

/// <summary>Marks a rectangle that other elements align to.</summary>
internal sealed class UiRectHolder : Component;

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class ElementOverviewTemplate
{
    public static ElementOverviewPresentation Make()
    {
        var root = SceneObject.NewUi("ElementOverview");
        root.Rect.Fill();
        root.Add<Canvas>();
        var panel = root.Put<SlideField>("Panel");
        var edge = panel.Object.Put<SlideField>("Edge");
        var edgeFace = edge.Object.Put<Shape>("Face");
        PutIcon(edge.Object, LineIconPaths.Left, Colors.White);
        var handle = panel.Object.Put<Shape>("Handle", static handle => (handle.Corners, handle.Shadow) = (new(0, 12, 12, 0), 4));
        var open = handle.Object.Put<UiGroup>("Open");
        open.Rect.Fill();
        open.Object.Put<Shape>("Grip", static grip =>
        {
            grip.Corners = Corners.Pill;
            grip.Tint = Colors.Gray300;
        }).Rect.Pin(new(0.5f), new(-2, 0), new(4, 32));
        var collapsed = handle.Object.Put<UiGroup>("Collapsed");
        collapsed.Rect.Fill();
        PutIcon(collapsed.Object, LineIconPaths.Right, Colors.Gray1000);
        var face = panel.Object.Put<Shape>("Face", static face => face.Shadow = 4);
        var bricks = panel.Object.Put<UiGroup>("Bricks");
        var badges = panel.Object.Put<UiGroup>("Badges");
        bricks.Object.Add<BricksWidgetPresentation>();
        var anchor = panel.Object.Put<UiRectHolder>("Anchor");
        return root.Add<ElementOverviewPresentation>(one =>
        {
            one.Panel = panel;
            one.Edge = edge;
            one.EdgeFace = edgeFace;
            one.Face = face;
            one.Handle = handle;
            one.OpenGrip = open;
            one.CollapsedGrip = collapsed;
            one.Badges = badges;
            one.Bricks = bricks;
            one.ContentAnchor = anchor;
        });
    }

    private static void PutIcon(SceneObject parent, string path, Color color) =>
        parent.Put<LineIcon>("Icon", icon => (icon.Path, icon.Tint, icon.Width) = (path, color, 6)).Rect.Pin(new(0.5f), default, new(28));

    private static class LineIconPaths
    {
        public const string Left = "M30 12 L18 24 L30 36", Right = "M18 12 L30 24 L18 36";
    }
}
