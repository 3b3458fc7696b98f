/*
 * Plays the differences between the row of tiles and the owned collection, one animation at a
 * time. Events only call ShowChanges, which starts a single routine, ShowOneByOne; it asks
 * NextChange for one animation after another until nothing differs or the field is left. No queue
 * is kept, as the differences are worked out anew each time, so an animation must remove its own
 * cause (add or release the tile, clear the flag, mark the unboxing) or it would be chosen again.
 * StopChanges and ResolveIncompleteChanges cut this short when the row is rebuilt or the view is
 * disabled.
 */
using System.Collections;
using System.Numerics;
using App.Sets;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace App.Field;

// How the row follows the collection.
public sealed partial class SkuContainerView
{
    private const float MoveToAddedSkuDelay = 0.5f, MoveToCheckOutSkuDelay = 0.5f, MoveToRemovedSkuDelay = 1.6f;

    /// <summary>
    /// While this runs no second routine is started, so two animations do not alter tiles and
    /// groups at once.
    /// </summary>
    private Routine? changes;
    /// <summary>
    /// Holds one number: a later request replaces one that has not been shown yet.
    /// </summary>
    private string? skuToHighlight;
    private bool isToBeIntroduced;

    /// <summary>Leaves the land empty, until <see cref="Introduce"/>.</summary>
    public void HideSets()
    {
        Hand.Hide();
        // The tiles stay in the list, so NextChange does not take their sets for new ones.
        foreach (var tile in tiles) tile.Content.Object.Active = false;
    }

    /// <summary>All sets fall into their places, for somebody who has never seen them here.</summary>
    public void Introduce()
    {
        // Stays set if ShowChanges can't start anything yet, so the introduction waits for the
        // field to open.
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
        // A call during a running routine can be dropped, because the loop looks again before it
        // ends. A call while the field is closed is made up for by OnScreenChanging and Enabled.
        if (isFieldOpenOrOpening && IsActiveAndOn && changes is not { IsRunning: true }) changes = Run(ShowOneByOne());
    }

    /// <summary>Removals first, then what is new in the order in which it came, then what was unboxed.</summary>
    private IEnumerator? NextChange()
    {
        if (isToBeIntroduced) return PlayNewDigitalCollectionAnimationRoutine();
        // With tiles A and B, and B, C and D owned, C added before D, successive calls give:
        // remove A, add C, add D, then null.
        var owned = GetContentDataForSkusInCollection();
        if (tiles.Find(tile => !owned.Exists(set => set.SkuNumber == tile.Identifier)) is { } gone) return RemoveSkuFromFieldRoutine(gone);
        // MinBy passes over sets without a time as long as another has one, so those come last.
        if (owned.Where(set => !tiles.Exists(tile => tile.Identifier == set.SkuNumber)).MinBy(AddedTime) is { } added) return AddSkuToFieldRoutine(added);
        if (tiles.Find(tile => dataManager.IsPendingUnboxAnimation(tile.Identifier)) is { } unboxed) return PlayPendingUnboxAnimationRoutine(unboxed);
        if (skuToHighlight is not { } number) return null;
        // Cleared before the search, so a number without a tile is dropped instead of being sought
        // for ever.
        skuToHighlight = null;
        return tiles.Find(tile => tile.Identifier == number) is { } wanted ? OnSkuHighlightRequestedRoutine(wanted) : null;
    }

    private IEnumerator ShowOneByOne()
    {
        yield return null; // whoever told of a change may have more to tell
        while (isFieldOpenOrOpening && NextChange() is { } change) yield return change;
    }

    private IEnumerator PlayNewDigitalCollectionAnimationRoutine()
    {
        isToBeIntroduced = false;
        foreach (var group in groups) group.PlayShakeAnimation();
        // ConvertAll starts all drops here and now; a lazy query would start them anew each time
        // the wait below looks at it.
        var arrivals = tiles.ConvertAll(static tile => tile.DropIn());
        foreach (var tile in tiles) tile.Content.Object.Active = true;
        yield return Wait.While(() => arrivals.Exists(static arrival => arrival.IsActive));
    }

    private IEnumerator AddSkuToFieldRoutine(MoskContentData set)
    {
        logger.Info($"Adding {set} to field");
        Hand.Hide();
        // Must be read first: destroying the site's group below sets constructionSite to null.
        var isFirst = constructionSite is not null;
        if (constructionSite is { } site)
        {
            var place = site.AddButtonPlace;
            CatalogueButton.Hide();
            yield return While(site.PlayRemove());
            yield return While(CatalogueButton.FlyIn(place));
            // An empty field has just the grass group that holds the site, so it is groups[0].
            DestroySkuGroup(groups[0]);
        }
        // Asked after the site's grass group has gone and before InstantiateSku makes the set's
        // own group; at any other point a new biome could pass for an old one.
        var isNewBiome = groups.TrueForAll(group => group.BiomeType != set.BiomeType);
        if (!isFirst) yield return Wait.Seconds(MoveToAddedSkuDelay);
        var tile = InstantiateSku(set);
        KeepBiomes();
        RefreshPaddings();
        tile.Content.Object.Active = false;
        // A new biome hides behind the one before it, and an empty field is grass.
        var hidingBiome = isFirst ? BiomeType.Grass : groups[^1] == groups[0] ? set.BiomeType : groups[^2].BiomeType;
        // A new group is appended, so it is groups[^1]. If the row was [Grass] and another biome
        // comes, groups[^2] is Grass and covers it; a first set of Grass gets no cover, as both
        // biomes are the same.
        var cover = isNewBiome && hidingBiome != set.BiomeType ? groups[^1].Cover(hidingBiome, Rect.Height) : null;
        yield return Wait.EndOfFrame; // its place is known now
        AutoScroller.ScrollTo(tile.Rect, immediate: isFirst);
        yield return Wait.While(() => AutoScroller.IsScrolling);
        if (cover is not null)
        {
            if (!isFirst) yield return Wait.Seconds(MoveToAddedSkuDelay);
            yield return CrackingEffectRoutine(cover, hidingBiome);
        }
        tile.Content.Object.Active = true;
        if (isNewBiome) yield return While(tile.DropIn());
        else
        {
            var arrival = tile.GrowIn();
            yield return While(arrival);
            groups.Find(group => group.BiomeType == set.BiomeType)!.PlayShakeAnimation();
            foreach (var other in tiles.Where(other => other != tile && other.BiomeType == set.BiomeType)) other.Shake();
        }
        Hand.PointAt(tile.ImageContainer);
    }

    private IEnumerator RemoveSkuFromFieldRoutine(Sku tile)
    {
        yield return Wait.Seconds(MoveToRemovedSkuDelay);
        AutoScroller.ScrollTo(tile.Rect, immediate: false);
        yield return Wait.While(() => AutoScroller.IsScrolling);
        yield return While(tile.Leave());
        var biome = tile.BiomeType;
        Release(tile);
        // Release has already destroyed the last group, so the site's grass group becomes
        // groups[0], and KeepBiomes then records grass in place of the biome that left.
        if (tiles.Count == 0) InitializeConstructionSite();
        KeepBiomes();
        RefreshPaddings();
        if (constructionSite is { } site) yield return ReturnToConstructionSite(site, biome);
    }

    private IEnumerator ReturnToConstructionSite(SkuConstructionSite site, BiomeType lastBiome)
    {
        Hand.Hide();
        // The default scale is zero: the site takes part in the layout pass unseen, until PlayAdd
        // shows it after the button has flown back.
        site.Content.LocalScale = default;
        var cover = lastBiome == BiomeType.Grass ? null : groups[0].Cover(lastBiome, Rect.Height);
        yield return Wait.EndOfFrame; // its place is known now
        if (cover is not null) yield return CrackingEffectRoutine(cover, lastBiome);
        yield return While(CatalogueButton.FlyBack(site.AddButtonPlace));
        OnEmptied?.Invoke();
        CatalogueButton.Stand();
        Hand.PointAt(site.AddButton);
        yield return While(site.PlayAdd());
    }

    /// <summary>The whole field trembles while one biome breaks off another.</summary>
    private IEnumerator CrackingEffectRoutine(BiomeBackgroundCrackingController cover, BiomeType biome)
    {
        foreach (var group in groups) group.PlayShakeAnimation();
        foreach (var tile in tiles.Where(tile => tile.BiomeType == biome)) tile.Shake();
        yield return While(cover.Play());
        cover.Object.Destroy();
    }

    private IEnumerator PlayPendingUnboxAnimationRoutine(Sku tile)
    {
        yield return Wait.Seconds(MoveToCheckOutSkuDelay);
        AutoScroller.ScrollTo(tile.Rect, immediate: false);
        yield return Wait.While(() => AutoScroller.IsScrolling);
        // Until the callback has marked the set, IsPendingUnboxAnimation stays true and NextChange
        // would pick this tile again.
        yield return While(tile.PlayUnboxAnimation(() => MarkUnboxAnimationPlayed(tile)));
        tile.Stand();
    }

    private IEnumerator OnSkuHighlightRequestedRoutine(Sku tile)
    {
        yield return Wait.Seconds(MoveToCheckOutSkuDelay);
        Hand.PointAt(tile.ImageContainer);
        AutoScroller.ScrollTo(tile.Rect, immediate: false);
    }

    private void MarkUnboxAnimationPlayed(Sku tile)
    {
        dataManager.MarkUnboxAnimationPlayed(tile.Identifier);
        tile.PrepareAssets();
    }

    private void Release(Sku tile)
    {
        // The tile must leave the list before the test below, or its own biome would still be
        // found. TrueForAll is true for an empty list, so the last tile takes its group with it.
        tiles.Remove(tile);
        pool.Return(tile);
        if (tiles.TrueForAll(other => other.BiomeType != tile.BiomeType)) DestroySkuGroup(groups.Find(group => group.BiomeType == tile.BiomeType)!);
    }

    /// <summary>
    /// Stopping leaves things in mid-motion, so the button and the tiles are put back to rest here.
    /// A waiting highlight or introduction is forgotten.
    /// </summary>
    private void StopChanges()
    {
        changes?.Stop();
        changes = null;
        (skuToHighlight, isToBeIntroduced) = (null, false);
        CatalogueButton.Stand();
        foreach (var tile in tiles) tile.Stand();
    }

    /// <summary>The field was left: what was still to be shown is there when the child comes back.</summary>
    private void ResolveIncompleteChanges()
    {
        // NextChange serves as a question here: the routines it returns do nothing until they are
        // stepped through. A running routine is reason enough to rebuild, since its tile may be
        // half shown.
        if (changes is not { IsRunning: true } && NextChange() is null) return;
        // Marked as played, or the rebuilt row would still play them when the field opens again.
        foreach (var set in GetContentDataForSkusInCollection().Where(set => dataManager.IsPendingUnboxAnimation(set.SkuNumber))) dataManager.MarkUnboxAnimationPlayed(set.SkuNumber);
        InitializeSkusOnField();
    }

    private static Wait While(Tween motion) => Wait.While(() => motion.IsActive);
}
