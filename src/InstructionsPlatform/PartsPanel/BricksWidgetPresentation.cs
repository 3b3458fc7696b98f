using System.Numerics;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.PartsPanel;

/// <summary>
/// Shows the parts of a step, each on a card. All pictures are taken together, at most once per frame and only while they are
/// visible.
/// </summary>
public sealed class BricksWidgetPresentation : Component, IBricksWidgetPresentation
{
    private const double AnimDuration = 0.31, AllWithin = 0.3;

    /// <summary>The part of the panel's way in which the last item starts after the first one.</summary>
    private const float Trail = 0.5f;

    /// <summary>
    /// Pixels of a picture per pixel on the screen, which makes the edges smooth. The large pictures turn and need fewer.
    /// </summary>
    private const float Fineness = 2, WideFineness = 1.5f;

    private readonly List<EopElement> elements = [];
    private readonly List<IEopItemIconSubscriber> subscribers = [];

    /// <summary>The picture of the parts that fade out: the original one is drawn anew for those of the next step.</summary>
    private readonly RenderTarget lastPicture = new(1, 1) { Name = "Last parts" };
    private BatchBrickEntry[] entries = [];
    private IImageService? images;
    private bool countsBricks = true, isStale, isWide;
    private ViewInfo? view;
    private float orthoSize, progress = 1;
    private PartsLayout? layout;
    private Vector2 lastSize;

    /// <summary>Where the list began in the last frame: bag numbers above it may have come or gone since then.</summary>
    private float lastTop;
    private Sequence? entrance;
    private Tween? leaving;

    /// <summary>The step whose parts are listed.</summary>
    internal BiStep? Step { get; private set; }

    /// <summary>Called after every new picture.</summary>
    public Action? OnNeedsRefresh { get; set; }

    /// <summary>Whether the parts are visible. While they are hidden, no pictures are taken.</summary>
    internal bool IsSeen { get; set; }

    public EopElement? GetItem(ElementOverviewGroupEntry entry) => elements.Find(one => ReferenceEquals(one.Data.GroupEntry, entry));

    public void SetOptions(IImageService? imageService, bool canShowBrickCount)
    {
        images = imageService;
        countsBricks = canShowBrickCount;
    }

    public void ShowBrickGroups(IReadOnlyList<ElementOverviewGroupEntry> groups, BiStep biStep, ViewInfo? viewInfo)
    {
        (Step, view, isStale) = (biStep, viewInfo, true);
        entrance?.Kill();
        LetGo();
        entries = [.. groups.Select(static one => new BatchBrickEntry(one, one.Bricks, one.GroupType, one.Count))];
        foreach (var entry in entries)
        {
            var element = EopElement.New(Object);
            element.SetData(this, entry, countsBricks);
            elements.Add(element);
        }
        if (progress < 1) BringIn();
        UpdateIcons();
    }

    /// <summary>Requests new pictures of all parts, which are taken before the next frame is drawn.</summary>
    public void RenderBricks() => isStale = true;

    public void RefreshElements(bool forceRefresh)
    {
        var size = Rect.Size;
        if (!forceRefresh && Vector2.Distance(size, lastSize) < 1) return;
        lastSize = size;
        if (size.X < 1 || size.Y < 1 || elements.Count == 0 || elements.Exists(static one => one.PictureSize == Vector2.Zero)) return;
        layout = Arrange([.. elements.Select(static one => one.PictureSize)]);
        for (var i = 0; i < elements.Count; i++) elements[i].PlaceCard(layout.Cards[i], layout.Scales[i], layout.Room);
    }

    /// <summary>Sets whether the parts use the whole screen.</summary>
    internal void SetWide(bool wide)
    {
        if (isWide == wide) return;
        leaving?.Complete(); // their places were those of the other layout
        (isWide, isStale) = (wide, true); // the pictures have another size now
        UpdateIcons();
    }

    public void AnimateElementsIn()
    {
        entrance?.Kill();
        entrance = new();
        foreach (var (i, element) in elements.Index())
        {
            (element.Group.Opacity, element.Place.LocalScale) = (0, Vector3.Zero);
            var start = AllWithin / elements.Count * i;
            entrance.Insert(start, element.Place.ScaleTo(1, AnimDuration).With(Ease.OutBack));
            entrance.Insert(start, FadeTo(element, 1));
        }
    }

    /// <summary>Lets the parts come in one after another while the panel widens, and their numbers grow with it.</summary>
    /// <param name="part">From 0, where the large view begins, to 1.</param>
    public void SetAnimationProgress(float part)
    {
        if (part == progress) return;
        progress = part;
        entrance?.Kill();
        BringIn();
    }

    private void BringIn()
    {
        foreach (var (i, element) in elements.Index())
            element.ComeIn(Math.Clamp((progress - Trail * i / elements.Count) / (1 - Trail), 0, 1), progress);
    }

    /// <summary>Makes the parts turn automatically, and lets the user turn them.</summary>
    public void SetElementsInteractable(bool isRotating)
    {
        foreach (var element in elements) element.SetInteractable(isRotating);
    }

    public void ResetBrickRotations()
    {
        foreach (var element in elements) element.ResetRotation();
    }

    public void TurnBack(Action onEnd)
    {
        var last = elements.MaxBy(static one => one.IsTurned); // all arrive together, but those at rest need no time
        foreach (var element in elements) element.TurnBack(element == last ? onEnd : null);
    }

    public void AddEopIconSubscriber(IEopItemIconSubscriber subscriber)
    {
        if (!subscribers.Contains(subscriber)) subscribers.Add(subscriber);
    }

    public void RemoveEopIconSubscriber(IEopItemIconSubscriber subscriber) => subscribers.Remove(subscriber);

    // Runs after all movements of the frame, so that any number of requests leads to only one picture.
    protected override void Late()
    {
        lastTop = Rect.OffsetHigh.Y;
        if (!IsSeen || images is null || elements.Count == 0 || !isStale && !elements.Exists(static one => one.NeedsRefresh)) return;
        var wasStale = isStale;
        isStale = false;
        var result = images.GetBrickGroupBatchSnapshot(entries, Step, view, wasStale ? null : orthoSize, wasStale, GetPixelsOfCentimetre);
        orthoSize = result.OrthoSize;
        var unit = orthoSize * 2 / result.RenderTexture.Height;
        foreach (var shown in result.SnapshotObjectEntries)
            elements[Array.IndexOf(entries, shown.Data)].SetContent(result.RenderTexture, shown, unit);
        if (wasStale || layout is null) RefreshElements(forceRefresh: true);
        else
            foreach (var element in elements) element.ScalePicture(layout.Room);
        OnNeedsRefresh?.Invoke();
    }

    protected override void Destroyed() => lastPicture.Dispose();

    /// <summary>Lets each of the last parts fade out below the one that takes its place: the list is never empty in between.</summary>
    private void LetGo()
    {
        // After quick presses, the parts before those that have just begun to come are still seen better.
        var isEarly = leaving is { IsActive: true } && elements is [{ Group.Opacity: < 0.5f }, ..];
        if (!isEarly) leaving?.Complete();
        // A hidden panel comes back without them.
        if (isEarly || elements is not [{ Picture.Texture: RenderTarget drawn }, ..] || Get<UiGroup>() is not { Opacity: > 0 })
        {
            foreach (var element in elements) element.Object.DestroyNow();
            elements.Clear();
            return;
        }
        lastPicture.Resize(drawn.Width, drawn.Height);
        lastPicture.CopyFrom(drawn);
        var group = Object.Put<UiGroup>("Last parts", static group => group.CatchesTouches = false);
        group.Rect.Fill(top: Rect.OffsetHigh.Y - lastTop); // they stay where they were
        var fading = new Sequence();
        foreach (var (i, element) in elements.Index())
        {
            element.Picture.Texture = lastPicture;
            element.Object.MoveUnder(group.Object);
            fading.Insert(AllWithin / elements.Count * i, FadeTo(element, 0));
        }
        elements.Clear();
        leaving = fading.On(this).WhenEnded(() =>
        {
            group.Object.DestroyNow();
            lastPicture.GiveBack();
        });
    }

    private static Tween FadeTo(EopElement element, float opacity) =>
        Tween.To(() => element.Group.Opacity, value => element.Group.Opacity = value, opacity, AnimDuration).On(element);

    private PartsLayout Arrange(IReadOnlyList<Vector2> sizes) => PartsLayout.Of(sizes, entries.Max(static one => one.Count) > 9 ? 2 : 1,
        Rect.Size, isWide, [.. elements.Select(static one => one.ButtonsWidth)]);

    private float GetPixelsOfCentimetre(IReadOnlyList<Vector2> sizes) =>
        Arrange(sizes).Scales.Max() is > 0 and var scale
            ? scale * Device.Density * (isWide ? WideFineness : Fineness)
            : float.PositiveInfinity;

    private void UpdateIcons()
    {
        if (Step is null) return;
        foreach (var element in elements)
            element.UpdateIcons(subscribers, Step, isWide ? IEopItemIconSubscriber.Variant.Big : IEopItemIconSubscriber.Variant.Small);
    }
}
