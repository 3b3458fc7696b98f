/*
 * Draws the bar of copies and the grid of finished ones. SetData comes first, as it stores the
 * sub-build and takes the picture that the entries share; Show or ShowImmediate then opens the
 * bar, and SetMultiBuildIndex moves the progress on. Every change of contents goes through Enter,
 * which sets the state, rebuilds the entries and resizes the bar. The grid has its own picture and
 * animation, so it can come and go without changing the bar's state. The presentation owns both
 * render targets: Cleanup releases them at the end, and the grid's goes whenever the grid is
 * cleared.
 */
using System.Numerics;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;
using RenderingCore.Quality;
using UiTools.Display;

namespace InstructionsPlatform.Moments.Copies;

/// <summary>The contents of the bar.</summary>
internal enum MultiBuildPreviewState { Hidden, CollapsedCount, ExpandedIndividual, ExpandedGrouped, Complete }

/// <summary>
/// A bar above the model: first it shows the number of copies, then each of them (or one for all if there are many), and a tick
/// that fills. All copies in the bar share a picture, and so do the larger ones in the grid at the end.
/// </summary>
public sealed class MultiBuildPreviewPresentation : Presentation
{
    private const float SpaceUnderWidget = 12, Grown = 1.5f, GridPadding = 0.05f;
    private const double StateSeconds = 0.33, CountSeconds = 1, AppearSeconds = 0.2;
    private const int WideScreen = 1081;

    private readonly List<MultiBuildEntry> entries = [];
    private IImageService? images;
    private SubBuildInfo? multiBuild;
    /// <summary>
    /// Both are taken and disposed here. The first lasts until SetData replaces it or Cleanup runs,
    /// the second as long as the grid.
    /// </summary>
    private RenderTarget? texture, gridTexture;
    /// <summary>
    /// Separate handles for the scale of the bar, its width, the progress and the grid, so that
    /// stopping one leaves the others running.
    /// </summary>
    private Tween? motion, resizing, counting, gridMotion;
    /// <summary>
    /// The callback of the running progress update, kept apart from the tween so that it is called
    /// once, whether the update finishes or is overtaken.
    /// </summary>
    private Action? onCounted;
    private bool isEnlarged;

    [field: Designed] internal Shape Bar { get; set; } = null!;
    [field: Designed] internal Label Count { get; set; } = null!;
    [field: Designed] internal MultiBuildTick Tick { get; set; } = null!;
    [field: Designed] internal UiRectHolder Grid { get; set; } = null!;

    internal MultiBuildPreviewState State { get; private set; }
    internal IReadOnlyList<MultiBuildEntry> Entries => entries;

    internal static float WidgetSize => DisplayUtility.IsTablet() ? 72 : 56;

    /// <summary>The height in points that the bar needs at the top of the screen.</summary>
    public static float ComputeOffset() => WidgetSize + ComputeMarginOffset() + SpaceUnderWidget;

    /// <summary>The height that the bar needs, in pixels.</summary>
    public static float GetCameraPadding() => ComputeOffset() * DisplayUtility.GetDisplayScaleFactor();
    /// <summary>
    /// Takes the larger of the design margin and the safe area, so the two are not added up.
    /// </summary>
    public static float ComputeMarginOffset() =>
        MathF.Max(TessaroMarginSafeZoneComponent.GetSettings().ScreenTopMinMargin, DisplayUtility.GetSafeAreasAsPoints().Top);

    public override bool IsShowing() => State != MultiBuildPreviewState.Hidden;
    public override bool IsHidden() => !IsShowing();

    public void SetFranchiseData(FranchiseData theme)
    {
        var (r, g, b, _) = Bar.Tint = theme.EopBackgroundColor.WithOpacity(1);
        // Weighs the channels by their share in brightness. White gives 1 and gets dark text; pure
        // blue gives 0.07, which is below 0.18, and gets white text.
        Count.Tint = 0.2126f * r + 0.7152f * g + 0.0722f * b > 0.18f ? Colors.OffBlack : Color.White; // the colour with the higher contrast
    }

    /// <summary>Sets the sub-build. A new picture is taken only for another sub-build or another size.</summary>
    public void SetData(SubBuildInfo multiBuild, IImageService? images)
    {
        // Twice the size in points, times the display factor, leaves enough pixels for the
        // enlarged bar: 2 * 56 * 3 = 336 on a phone with factor 3.
        var side = (int)(2 * WidgetSize * DisplayUtility.GetDisplayScaleFactor());
        // A missing texture does not count as the same, so a picture that failed is tried again on
        // the next call.
        var isSame = this.multiBuild?.Id == multiBuild.Id && texture is not null && (texture.Width, texture.Height) == (side, side);
        // Has to be read before the field is overwritten below.
        var hasOtherCount = this.multiBuild?.Multiplier != multiBuild.Multiplier;
        (this.multiBuild, this.images) = (multiBuild, images);
        if (isSame) return;
        var old = texture;
        texture = TakePicture(multiBuild, (side, side));
        // The entries get the new picture before the old one is disposed, so none is left with a
        // released texture.
        foreach (var entry in entries) (entry.Image.Texture, entry.Outline.Texture) = (texture, texture);
        old?.Dispose();
        // An open bar is rebuilt for the new number of copies. In the other states, the entries
        // are made when the bar expands.
        if (hasOtherCount && State is MultiBuildPreviewState.ExpandedIndividual or MultiBuildPreviewState.ExpandedGrouped)
            Enter(Expanded, 0);
    }

    /// <summary>Shows the bar: first the number of copies in large, then each of them.</summary>
    public override void Show(Action? onComplete = null)
    {
        CheckPicture();
        StopMotion();
        HideGrid(0, null);
        // Resets the tick, which may still be filled from the previous sub-build.
        Tick.Show(0, multiBuild?.Multiplier ?? 1, 0);
        Enter(MultiBuildPreviewState.CollapsedCount, StateSeconds);
        var opening = new Sequence();
        opening.Append(Bar.Rect.ScaleTo(Grown, StateSeconds).With(Ease.InQuad));
        opening.AppendInterval(CountSeconds);
        // The copies appear while the bar shrinks back from 1.5 to 1. The whole opening takes 0.33
        // + 1 + 0.33 = 1.66 seconds.
        opening.AppendCall(() => Enter(Expanded, StateSeconds));
        opening.Append(Bar.Rect.ScaleTo(1, StateSeconds).With(Ease.InQuad));
        Run(opening, onComplete);
    }

    public override void ShowImmediate()
    {
        CheckPicture();
        StopMotion();
        HideGrid(0, null);
        Enter(Expanded, 0);
    }

    public override void Hide(Action? onComplete = null)
    {
        StopMotion();
        HideGrid((float)StateSeconds, null);
        Run(new Sequence().Append(Bar.Rect.ScaleTo(0, StateSeconds).With(Ease.InBack)), () =>
        {
            // The state changes after the shrinking, so IsShowing stays true until then. Enter
            // also restores the scale for the next opening.
            Enter(MultiBuildPreviewState.Hidden, 0);
            onComplete?.Invoke();
        });
    }

    public override void HideImmediate()
    {
        StopMotion();
        HideGrid(0, null);
        Enter(MultiBuildPreviewState.Hidden, 0);
    }

    /// <summary>Updates the progress. If an earlier update is still running, it is completed and its callback is called at once.</summary>
    /// <param name="index">The copy that is being built; a number beyond the last one means that all are finished.</param>
    public void SetMultiBuildIndex(int index, float duration, Action? onComplete)
    {
        // Both fields are emptied before the old sequence is completed. Its completion handler
        // then finds no callback, so the call below is the single one, and a callback may itself
        // start a new update.
        var (running, waiting) = (counting, onCounted);
        (counting, onCounted) = (null, null);
        running?.Complete();
        waiting?.Invoke();

        // Max keeps the upper limit from falling to -1 when there are no entries, which Clamp
        // would reject. With three entries, index 1 gives done, in progress and not started. A
        // grouped bar has one entry, which stays in progress for every index.
        var current = Math.Clamp(index, 0, Math.Max(0, entries.Count - 1));
        var sequence = new Sequence();
        // The tick gets the index unclamped, so it can also show that the last copy is finished.
        sequence.Append(Tick.Show(index, multiBuild?.Multiplier ?? 1, duration));
        foreach (var (at, entry) in entries.Index())
            sequence.Join(entry.Show(at < current ? MultiBuildProgress.Done
                : at == current ? MultiBuildProgress.InProgress
                : MultiBuildProgress.NotStarted, duration));
        if (duration <= 0)
        {
            // Jumps to the final state, and leaves counting null because nothing is running.
            sequence.Complete();
            onComplete?.Invoke();
            return;
        }
        onCounted = onComplete;
        counting = sequence.On(this).WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose).WhenCompleted(() =>
        {
            var told = onCounted;
            (counting, onCounted) = (null, null);
            told?.Invoke();
        });
    }

    /// <summary>Reduces the bar to its tick: first the copies go, then the bar closes.</summary>
    public void Complete(float duration, Action? onComplete)
    {
        StopMotion();
        if (duration <= 0)
        {
            Enter(MultiBuildPreviewState.Complete, 0);
            onComplete?.Invoke();
            return;
        }
        var (closing, half) = (new Sequence(), duration / 2);
        foreach (var rect in entries.Select(static entry => entry.Rect).Append(Count.Rect))
            closing.Insert(0, rect.ScaleTo(0, half).With(Ease.InQuad));
        // The first half shrinks the contents, the second closes the bar. Enter resizes with a
        // separate tween, so the interval makes the sequence wait for it before onComplete is
        // called.
        Run(closing.AppendCall(() => Enter(MultiBuildPreviewState.Complete, half)).AppendInterval(half), onComplete);
    }

    /// <param name="isEnlarged">Whether the parts panel is away, so that the bar may use its room.</param>
    public void SetPadding(bool isEnlarged)
    {
        this.isEnlarged = isEnlarged;
        UpdateLayout();
    }

    public void ShowGrid(float duration, Action? onComplete)
    {
        // Removes the cells and the texture of an earlier grid before new ones are made.
        HideGrid(0, null);
        if (multiBuild is not { } shown)
        {
            onComplete?.Invoke();
            return;
        }
        // The grid needs its current size before it can be divided into cells.
        UpdateLayout();
        var places = new MultiBuildsGrid(shown.Multiplier, Grid.Rect.Size, GridPadding);
        var (size, scale) = (places.GetGridItemSize(), DisplayUtility.GetDisplayScaleFactor());
        gridTexture = TakePicture(shown, ((int)(size.X * scale), (int)(size.Y * scale)));
        for (var index = 0; index < shown.Multiplier; index++)
        {
            var cell = Grid.Object.Put<TexturePicture>("Copy", one => (one.Texture, one.CatchesTouches) = (gridTexture, false));
            // Turns the centre of the cell into its upper left corner, with y pointing up: a
            // centre of (100, -80) and a size of (60, 40) give (70, -60).
            cell.Rect.Pin(new(0, 1), places.GetCentredPosition(index) - size / 2 * new Vector2(1, -1), size);
        }
        Grid.Object.Active = true;
        Grid.Rect.LocalScale = new(duration > 0 ? 0 : 1);
        if (duration > 0) gridMotion = Move(Grid.Rect.ScaleTo(1, duration).With(Ease.OutBack), onComplete);
        else onComplete?.Invoke();
    }

    public void HideGrid(float duration, Action? onComplete)
    {
        gridMotion?.Kill();
        gridMotion = null;
        // An inactive grid has nothing to animate, so it is cleared at once even if a duration is
        // given.
        if (duration > 0 && Grid.Object.Active) gridMotion = Move(Grid.Rect.ScaleTo(0, duration).With(Ease.InBack), Clear);
        else Clear();

        // Destroys the cells before the texture they show is disposed, and calls onComplete last,
        // when the grid is empty.
        void Clear()
        {
            while (Grid.Object.ChildCount > 0) Grid.Object.Children[0].DestroyNow();
            Grid.Object.Active = false;
            gridTexture?.Dispose();
            gridTexture = null;
            onComplete?.Invoke();
        }
    }

    public void Cleanup()
    {
        // Destroys the entries that use the texture and clears the grid, before the texture itself
        // is released.
        HideImmediate();
        texture?.Dispose();
        texture = null;
    }

    protected override void UpdateLayout()
    {
        var left = isEnlarged ? 0 : ElementOverviewPresentation.ComputePaddingOffset();
        // Shifting by half the panel's width centres the bar in the room beside it: on a screen of
        // 1000 with a panel of 200, the middle lies at 600. The width is passed on unchanged, as
        // Enter controls it.
        Bar.Rect.Pin(new(0.5f, 1), new(left / 2, -ComputeMarginOffset()), new(Bar.Rect.Width, WidgetSize));
        Grid.Rect.Fill(left, StepNavigationPresentation.ComputeNavigationButtonsOffset(), 0, ComputeOffset());
    }

    private MultiBuildPreviewState Expanded =>
        multiBuild?.Multiplier > (QualityManager.GetBaseScreenSize().Width >= WideScreen ? 4 : 3)
            ? MultiBuildPreviewState.ExpandedGrouped
            : MultiBuildPreviewState.ExpandedIndividual;

    /// <summary>
    /// Applies a state at once if seconds is zero, and otherwise animates the width. Contents,
    /// positions and the State property change immediately in both cases.
    /// </summary>
    private void Enter(MultiBuildPreviewState state, double seconds)
    {
        State = state;
        var (hasCount, hasCopies, hasTick) = state switch
        {
            MultiBuildPreviewState.CollapsedCount => (true, false, false),
            MultiBuildPreviewState.ExpandedIndividual => (false, true, true),
            MultiBuildPreviewState.ExpandedGrouped => (true, true, true),
            MultiBuildPreviewState.Complete => (false, false, true),
            _ => (false, false, false),
        };
        Bar.Object.Active = state != MultiBuildPreviewState.Hidden;
        Count.Rect.LocalScale = Tick.Rect.LocalScale = Vector3.One;
        // An animated change leaves the scale alone, because the sequence of the caller may be
        // changing it.
        if (seconds <= 0) Bar.Rect.LocalScale = Vector3.One;
        Count.Text = $"x{multiBuild?.Multiplier}";
        (Count.Object.Active, Tick.Object.Active) = (hasCount, hasTick);
        // One entry stands for all copies in the grouped state; otherwise there is one for each.
        MakeEntries(!hasCopies ? 0 : state == MultiBuildPreviewState.ExpandedGrouped ? 1 : multiBuild?.Multiplier ?? 0);

        var side = WidgetSize;
        // Every element takes a square slot. With 56 points, three single copies and the tick need
        // 224, and the grouped form with count, copy and tick needs 168.
        var width = side * (entries.Count + (hasCount ? 1 : 0) + (hasTick ? 1 : 0));
        Count.Rect.Pin(new(0, 0.5f), default, new(side));
        Tick.Rect.Pin(new(1, 0.5f), default, new(side));
        foreach (var (index, entry) in entries.Index())
        {
            // The count, if shown, takes the first slot and moves the entries one to the right.
            entry.Rect.Pin(new(0, 0.5f), new((index + (hasCount ? 1 : 0)) * side, 0), new(side));
            entry.Rect.LocalScale = Vector3.One;
        }
        UpdateLayout();
        resizing?.Kill(); // stops resizing for the previous state
        // A bar opened from the hidden state has no width yet, so it gets the full width at once
        // instead of growing from nothing.
        if (seconds <= 0 || Bar.Rect.Width <= 0)
        {
            Bar.Rect.SetWidth(width);
            return;
        }
        resizing = Tween.To(() => Bar.Rect.Width, Bar.Rect.SetWidth, width, seconds).On(Bar).With(Ease.OutQuad);
        if (!hasCopies) return;
        // The elements grow while the bar makes room for them.
        foreach (var rect in entries.Select(static entry => entry.Rect).Append(Tick.Rect))
        {
            rect.LocalScale = Vector3.Zero;
            // Starts after 70 % of the resizing, about 0.23 of 0.33 seconds, when there is enough
            // room.
            rect.ScaleTo(1, AppearSeconds).After(seconds * 0.7).With(Ease.OutBack);
        }
    }

    private void MakeEntries(int count)
    {
        // With an unchanged count, the entries stay and keep the progress they show.
        if (entries.Count == count) return;
        foreach (var entry in entries) entry.Object.DestroyNow();
        entries.Clear();
        for (var i = 0; i < count; i++) entries.Add(MultiBuildEntry.Make(Bar.Object, texture));
    }

    /// <summary>Returns null if the picture fails: the bar works without it.</summary>
    private RenderTarget? TakePicture(SubBuildInfo subBuild, (int Width, int Height) size)
    {
        var settings = SnapshotSettings.Default with
        {
            OverrideTextureSize = size,
            ClearBackground = true,
            OverrideExplosionMask = ExplosionMask.NoArrows,
        };
        RenderTarget? taken = null;
        // Prefers the first view of the sub-build's start image. If that list is null or empty,
        // the pattern fails and the sub-build itself is pictured. Without an image service the
        // result is null.
        if (images is not null)
            Guard.Run(() => taken = subBuild.StartImageViewInfos is [var finished, ..]
                ? images.GetViewInfoSnapshot(finished, null, settings)
                : images.GetSubBuildSnapshot(subBuild, null, settings), this);
        return taken;
    }

    private void CheckPicture()
    {
        if (texture is null)
            ZEKOLogger.LogError(ZORVPlatformLogCategories.BiPlayer, "No multibuild texture available! Did you forget to call SetData?");
    }

    /// <summary>
    /// Stops the scaling of the bar and undoes a half-finished one, so the next animation starts
    /// from 1. Resizing, progress and grid are not affected.
    /// </summary>
    private void StopMotion()
    {
        motion?.Kill();
        motion = null;
        Bar.Rect.LocalScale = Vector3.One;
    }

    /// <summary>
    /// Remembers the tween for StopMotion. The grid calls Move directly, as it has a field of its
    /// own.
    /// </summary>
    private void Run(Tween moving, Action? onComplete) => motion = Move(moving, onComplete);

    /// <summary>
    /// Requests the high refresh rate as soon as the tween is set up, and hands its release to the
    /// tween's end.
    /// </summary>
    private Tween Move(Tween moving, Action? onComplete) =>
        moving.On(this).WhenEnded(BeginHighRefreshRate(HighRefreshRateType.TwoDimensional).Dispose)
            .WhenCompleted(() => onComplete?.Invoke());
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class MultiBuildPreviewTemplate
{
    /// <summary>
    /// Creates the grid before the bar, and the count and the tick inside the bar, so that they
    /// disappear when Enter deactivates it.
    /// </summary>
    public static MultiBuildPreviewPresentation Make()
    {
        var root = SceneObject.NewUi("MultiBuildPreview");
        root.Rect.Fill();
        root.Add<Canvas>();
        var grid = root.Put<UiRectHolder>("Grid");
        var bar = root.Put<Shape>("Bar", static shape => (shape.Corners, shape.Shadow) = (DisplayUtility.IsTablet() ? 24 : 18, 4));
        bar.Rect.SetWidth(0);
        var count = bar.Object.PutLabel("Count", "", DisplayUtility.IsTablet() ? 28 : 22, 700);
        count.Align = TextAlign.Centre;
        count.Stand = TextStand.Middle;
        count.Wraps = false;
        count.CatchesTouches = false;
        var tick = MultiBuildTick.Make(bar.Object);
        return root.Add<MultiBuildPreviewPresentation>(one =>
        {
            one.Grid = grid;
            one.Bar = bar;
            one.Count = count;
            one.Tick = tick;
        });
    }
}
