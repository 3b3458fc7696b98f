using System.Numerics;
using Engine.Devices;
using Engine.Motion;
using Engine.Objects;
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
    private BatchBrickEntry[] entries = [];
    private IImageService? images;
    private bool countsBricks = true, isStale, isWide;
    private BiStep? step;
    private ViewInfo? view;
    private float orthoSize, progress = 1;
    private PartsLayout? layout;
    private Vector2 lastSize;
    private Sequence? entrance;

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
        (step, view, isStale) = (biStep, viewInfo, true);
        entrance?.Kill();
        foreach (var element in elements) element.Object.DestroyNow();
        elements.Clear();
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
            entrance.Insert(start, Tween.To(() => element.Group.Opacity, value => element.Group.Opacity = value, 1, AnimDuration)
                .On(element));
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
        if (!IsSeen || images is null || elements.Count == 0 || !isStale && !elements.Exists(static one => one.NeedsRefresh)) return;
        var wasStale = isStale;
        isStale = false;
        var result = images.GetBrickGroupBatchSnapshot(entries, step, view, wasStale ? null : orthoSize, wasStale, GetPixelsOfCentimetre);
        orthoSize = result.OrthoSize;
        var unit = orthoSize * 2 / result.RenderTexture.Height;
        foreach (var shown in result.SnapshotObjectEntries)
            elements[Array.IndexOf(entries, shown.Data)].SetContent(result.RenderTexture, shown, unit);
        if (wasStale || layout is null) RefreshElements(forceRefresh: true);
        else
            foreach (var element in elements) element.ScalePicture(layout.Room);
        OnNeedsRefresh?.Invoke();
    }

    private PartsLayout Arrange(IReadOnlyList<Vector2> sizes) => PartsLayout.Of(sizes, entries.Max(static one => one.Count) > 9 ? 2 : 1,
        Rect.Size, isWide, [.. elements.Select(static one => one.ButtonsWidth)]);

    private float GetPixelsOfCentimetre(IReadOnlyList<Vector2> sizes) =>
        Arrange(sizes).Scales.Max() is > 0 and var scale
            ? scale * Device.Density * (isWide ? WideFineness : Fineness)
            : float.PositiveInfinity;

    private void UpdateIcons()
    {
        if (step is null) return;
        foreach (var element in elements)
            element.UpdateIcons(subscribers, step, isWide ? IEopItemIconSubscriber.Variant.Big : IEopItemIconSubscriber.Variant.Small);
    }
}
