using System.Collections;
using App.Audio;
using App.Field.Biomes;
using App.Sets;
using Engine.Motion;
using Engine.Time;

namespace App.Field.Home;

// Animates the changes between the row and the collection.
public sealed partial class SkuContainerView
{
    private const float MoveToAddedSkuDelay = 0.5f, MoveToCheckOutSkuDelay = 0.5f, MoveToRemovedSkuDelay = 1.6f;

    private Routine? changes;
    private Tween? spacing;
    private string? skuToHighlight;
    private bool isFirstChange, isToBeIntroduced;

    /// <summary>Hides all sets until <see cref="Introduce"/> is called.</summary>
    public void HideSets()
    {
        Hand.Hide();
        foreach (var tile in tiles) tile.Content.Object.Active = false;
    }

    /// <summary>Lets all sets fall into their places, for a child who sees them here for the first time.</summary>
    public void Introduce()
    {
        isToBeIntroduced = true;
        ShowChanges();
    }

    private void OnCollectionChanged(string contentIdentifier) => ShowChanges();

    private void OnSkuHighlightRequested(string skuNumber)
    {
        skuToHighlight = skuNumber;
        ShowChanges();
    }

    private void ShowChanges()
    {
        if (isFieldOpenOrOpening && IsActiveAndOn && changes is not { IsRunning: true }) changes = Run(ShowOneByOne());
    }

    /// <summary>
    /// Returns the next animation: first removed sets, then new sets in the order in which they were added, then unboxed
    /// sets.
    /// </summary>
    private IEnumerator? NextChange()
    {
        if (isToBeIntroduced) return PlayNewDigitalCollectionAnimationRoutine();
        var owned = GetContentDataForSkusInCollection();
        if (tiles.Find(tile => !owned.Exists(set => set.SkuNumber == tile.Identifier)) is { } gone) return RemoveSkuFromFieldRoutine(gone);
        if (owned.Where(set => !tiles.Exists(tile => tile.Identifier == set.SkuNumber)).MinBy(AddedTime) is { } added)
            return AddSkuToFieldRoutine(added);
        if (tiles.Find(tile => collection.IsPendingUnboxAnimation(tile.Identifier)) is { } unboxed)
            return PlayPendingUnboxAnimationRoutine(unboxed);
        if (skuToHighlight is not { } number) return null;
        skuToHighlight = null;
        return tiles.Find(tile => tile.Identifier == number) is { } wanted ? OnSkuHighlightRequestedRoutine(wanted) : null;
    }

    private IEnumerator ShowOneByOne()
    {
        yield return null; // further changes may be reported in the same frame
        for (isFirstChange = true; isFieldOpenOrOpening && NextChange() is { } change; isFirstChange = false) yield return change;
    }

    private IEnumerator PlayNewDigitalCollectionAnimationRoutine()
    {
        isToBeIntroduced = false;
        if (constructionSite is { } site)
        {
            Hand.PointAt(site.AddButton);
            yield break;
        }
        FeedbackEventBus.OnRevealAnimation.Publish();
        var arrivals = tiles.Select((tile, i) =>
            tile.PlayRevealAnimation(() => GroupOf(tile).PlayShakeAnimation()).After(Math.Min(i, 8) * 0.12)).ToList();
        foreach (var tile in tiles) tile.Content.Object.Active = true;
        yield return Wait.While(() => arrivals.Exists(static arrival => arrival.IsActive));
        // The hand points at the first set that can still be built.
        skuToHighlight ??= (tiles.Find(tile => !collection.IsUnboxed(tile.Identifier)) ?? tiles[0]).Identifier;
    }

    private IEnumerator AddSkuToFieldRoutine(MoskContentData set)
    {
        logger.Info($"Adding {set} to field");
        Hand.Hide();
        var isFirst = constructionSite is not null;
        if (constructionSite is { } site)
        {
            var place = site.AddButtonPlace;
            CatalogueButton.Hide();
            yield return While(site.PlayRemove());
            yield return While(CatalogueButton.FlyIn(place));
            DestroySkuGroup(groups[0]);
        }
        else yield return Wait.Seconds(MoveToAddedSkuDelay);
        var isNewBiome = groups.TrueForAll(group => group.BiomeType != set.BiomeType);
        var neighbour = groups.LastOrDefault();
        var tile = InstantiateSku(set);
        var group = GroupOf(tile);
        KeepBiomes();
        tile.Content.Object.Active = false;
        // A new biome is covered by the one before it, or by grass if the field is empty.
        var hidingBiome = neighbour?.BiomeType ?? BiomeType.Grass;
        var cover = isNewBiome && hidingBiome != set.BiomeType ? group.Cover(hidingBiome, neighbour) : null;
        if (isFirst) RefreshEdges();
        else yield return MakeRoom(tile, isNewBiome ? group : null);
        if (cover is not null)
        {
            if (!isFirst) yield return Wait.Seconds(MoveToAddedSkuDelay);
            yield return CrackingEffectRoutine(cover, group);
        }
        tile.Content.Object.Active = true;
        (isFirst ? FeedbackEventBus.OnStarterSetRevealAnimation : FeedbackEventBus.OnRevealAnimation).Publish();
        yield return While(tile.PlayRevealAnimation(() =>
        {
            Unboxing.StirDust(tile);
            ShakeAround(tile);
        }, isFirst ? 1.15 : 1)); // the set lands on the drum beat of its sound
        Hand.PointAt(tile.ImageContainer);
    }

    /// <summary>Scrolls to the place of the new set and opens a gap for it.</summary>
    private IEnumerator MakeRoom(Sku tile, SkuGroupController? newGroup)
    {
        tile.Room.Width = 0;
        newGroup?.Openness = 0;
        RefreshEdges();
        yield return ScrollTo(tile);
        var opening = new Sequence().Append(tile.MakeRoom());
        if (newGroup is not null) opening.Join(Open(newGroup, 1));
        yield return While(spacing = opening.On(this).WhenUpdated(() => AutoScroller.ScrollTo(tile.Rect, immediate: true)));
        yield return ScrollTo(tile);
    }

    private IEnumerator RemoveSkuFromFieldRoutine(Sku tile)
    {
        logger.Info($"Removing {tile.ContentData} from field");
        if (isFirstChange) yield return Wait.Seconds(MoveToRemovedSkuDelay); // the field may just have been opened
        yield return ScrollTo(tile);
        Hand.Hide();
        yield return While(tile.PlayDropAnimation());
        if (tiles.Count > 1)
        {
            var closing = new Sequence().Append(Tween.To(() => tile.Room.Width, value => tile.Room.Width = value, 0, 0.45)
                .With(Ease.InOutQuad));
            var group = GroupOf(tile);
            if (!tiles.Exists(other => other != tile && other.BiomeType == tile.BiomeType)) closing.Join(Open(group, 0));
            yield return While(spacing = closing.On(this));
        }
        var biome = tile.BiomeType;
        Release(tile);
        if (tiles.Count == 0) InitializeConstructionSite();
        KeepBiomes();
        var cover = tiles.Count > 0 || biome == BiomeType.Grass ? null : groups[0].Cover(biome, neighbour: null);
        RefreshEdges();
        if (constructionSite is { } site) yield return ReturnToConstructionSite(site, cover);
    }

    private IEnumerator ReturnToConstructionSite(SkuConstructionSite site, BiomeBackgroundCrackingController? cover)
    {
        Hand.Hide();
        site.Content.LocalScale = default;
        if (cover is not null) yield return CrackingEffectRoutine(cover, groups[0]);
        yield return While(CatalogueButton.FlyBack(site.AddButtonPlace));
        Hand.PointAt(site.AddButton);
        yield return While(site.PlayAdd()); // the site grows below the button, which then belongs to the site
        OnEmptied?.Invoke();
        CatalogueButton.Stand();
    }

    /// <summary>Shakes the whole field while the cover of a biome breaks off.</summary>
    private IEnumerator CrackingEffectRoutine(BiomeBackgroundCrackingController cover, SkuGroupController uncovered)
    {
        foreach (var group in groups) group.PlayShakeAnimation();
        foreach (var tile in tiles.Where(tile => tile.BiomeType == cover.BiomeType)) tile.PlayShakeAnimation();
        yield return While(uncovered.Uncover(cover));
        cover.Object.Destroy();
    }

    private IEnumerator PlayPendingUnboxAnimationRoutine(Sku tile)
    {
        logger.Info($"Unboxing {tile.Identifier} on field");
        yield return Wait.Seconds(MoveToCheckOutSkuDelay);
        yield return ScrollTo(tile);
        Hand.Hide();
        yield return While(Unboxing.Play(tile, () => ShakeAround(tile), () => MarkUnboxAnimationPlayed(tile)));
        tile.Stand();
    }

    /// <summary>Shakes everything next to a set.</summary>
    private void ShakeAround(Sku tile)
    {
        GroupOf(tile).PlayShakeAnimation();
        foreach (var other in tiles.Where(other => other != tile && other.BiomeType == tile.BiomeType)) other.PlayShakeAnimation();
    }

    private IEnumerator OnSkuHighlightRequestedRoutine(Sku tile)
    {
        yield return Wait.Seconds(MoveToCheckOutSkuDelay);
        Hand.PointAt(tile.ImageContainer);
        AutoScroller.ScrollTo(tile.Rect, immediate: false);
    }

    private void MarkUnboxAnimationPlayed(Sku tile)
    {
        // A set that was removed while its box opened must not come back.
        if (collection.IsUnboxed(tile.Identifier)) collection.MarkUnboxAnimationPlayed(tile.Identifier);
        tile.PrepareAssets();
    }

    private void Release(Sku tile)
    {
        tiles.Remove(tile);
        pool.Return(tile);
        if (tiles.TrueForAll(other => other.BiomeType != tile.BiomeType)) DestroySkuGroup(GroupOf(tile));
    }

    private void StopChanges()
    {
        StopRoutines(); // also stops nested routines
        changes = null;
        (skuToHighlight, isToBeIntroduced) = (null, false);
        spacing?.Kill();
        CatalogueButton.Stand();
        Unboxing.Cleanup();
        foreach (var tile in tiles) tile.Stand();
    }

    /// <summary>Applies all remaining changes at once after the field was left, so that they are done when the child comes back.</summary>
    private void ResolveIncompleteChanges()
    {
        if (changes is not { IsRunning: true } && NextChange() is null) return;
        foreach (var set in GetContentDataForSkusInCollection().Where(set => collection.IsPendingUnboxAnimation(set.SkuNumber)))
            collection.MarkUnboxAnimationPlayed(set.SkuNumber);
        InitializeSkusOnField();
    }

    private SkuGroupController GroupOf(Sku tile) => groups.Find(group => group.BiomeType == tile.BiomeType)!;

    private Wait ScrollTo(Sku tile)
    {
        AutoScroller.ScrollTo(tile.Rect, immediate: false);
        return Wait.While(() => AutoScroller.IsScrolling);
    }

    private static Tween Open(SkuGroupController group, float openness) =>
        Tween.To(() => group.Openness, value => group.Openness = value, openness, 0.45).With(Ease.InOutQuad);

    private static Wait While(Tween motion) => Wait.While(() => motion.IsActive);
}
