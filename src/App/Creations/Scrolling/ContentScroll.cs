using System.Numerics;
using App.Atlases;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;
using Foundation.Logging;

namespace App.Creations.Scrolling;

/// <summary>An element of a long list that shows its content only near the visible part of the list.</summary>
public interface ISeen
{
    bool IsSeen { get; set; }
}

/// <summary>
/// Shows cards, each identified by an id. Removed cards are switched off and reused. Empty tiles fill the places without a card.
/// </summary>
public class ContentScroll : Component
{
    private static readonly IMoskLogger logger = new MoskLogger<ContentScroll>();

    /// <summary>Removed cards. Those with an id wait for it to be shown again.</summary>
    private readonly List<(string? Id, SceneObject Card)> contentsPool = [];
    private readonly List<CreationPlaceholder> placeholderList = [];
    private readonly OrderedDictionary<string, SceneObject> contents = [];
    private AtlasManagementSystem atlasManagementSystem = null!;
    private PlaceholderIconType wantedIcon;
    private Sprite? placeholderIcon;
    private int wantedPlaceholders, looksLeft;
    private (Vector2, Vector2, Vector2) lastView;

    /// <summary>Raised when cards or empty tiles have entered or left the range near the visible part of the list.</summary>
    public event Action? SightChanged;

    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;
    [field: Designed] public Template CreationPlaceholder { get; set; } = null!;
    [field: Designed] public CardPlacingStrategy PlaceholderPlacementStrategy { get; set; } = null!;
    [field: Designed] public CardPlacingStrategy ButtonPlacementStrategy { get; set; } = null!;
    [field: Designed] public PlaceholderIconProvider PlaceholderIconProvider { get; set; } = null!;

    /// <summary>The number of other elements in front of the first card.</summary>
    [field: Designed] public int PlacesBefore { get; set; }

    /// <summary>The visible cards, in their order.</summary>
    public IReadOnlyDictionary<string, SceneObject> Contents => contents;
    public int ContentCount => contents.Count;
    public bool HasContent => contents.Count > 0;

    /// <summary>The number of empty tiles near the visible part of the list.</summary>
    public int EmptyInSight => placeholderList.Count(static place => place is { Object.Active: true, IsSeen: true });

    public void Setup(AtlasManagementSystem atlasManagementSystem) => this.atlasManagementSystem = atlasManagementSystem;

    /// <summary>
    /// Adds a card in its place: the removed one that had this id, a free one of the same type, or a new copy of the template. Returns the
    /// existing card if the id is already shown.
    /// </summary>
    public T AddContent<T>(string id, Template template) where T : class
    {
        if (GetContentAs<T>(id) is { } known) return known;
        var parent = ButtonPlacementStrategy.GetNextTransform();
        var fitting = contentsPool.Where(one => (one.Id ?? id) == id && one.Card.Get<T>() is not null);
        var reused = fitting.FirstOrDefault(one => one.Id == id, fitting.FirstOrDefault()).Card;
        if (reused is not null)
        {
            reused.MoveUnder(parent);
            reused.Active = true;
            contentsPool.RemoveAll(one => one.Card == reused);
        }
        var card = reused ?? template.Copy(parent);
        var place = PlaceOf(id);
        card.ChildIndex = PlacesBefore + contents.Values.Take(place).Count(other => other.Parent == parent);
        contents.Insert(place, id, card);
        ShowPlaceholders();
        return card.Get<T>()!;
    }

    public T? GetContentAs<T>(string id) where T : class => contents.GetValueOrDefault(id)?.Get<T>();

    public void RemoveContent(string key)
    {
        if (!contents.Remove(key, out var card))
        {
            logger.Verbose($"Content with the key {key} was not found in the contents list.");
            return;
        }
        contentsPool.Add((key, card));
        card.Active = false;
        card.ChildIndex = int.MaxValue;
        ShowPlaceholders();
        logger.Verbose($"Content with the key {key} was removed from the contents list.");
    }

    /// <summary>Removes all cards. As most of them are shown again, each is kept for its id until the list is cleared once more.</summary>
    public virtual void ClearContent(bool resetPosition)
    {
        for (var i = 0; HasContent && i < contentsPool.Count; i++) contentsPool[i] = (null, contentsPool[i].Card);
        while (HasContent) RemoveContent(contents.GetAt(0).Key);
        if (resetPosition) ResetPosition();
    }

    /// <summary>Scrolls to the first card, at the left or at the top.</summary>
    public void ResetPosition() => ScrollRect.Position = Vector2.UnitY;

    /// <summary>Fills the list with empty tiles up to <paramref name="intendedAmountOfPlaceholders"/> places, all with one icon.</summary>
    public void HandlePlaceholders(int intendedAmountOfPlaceholders, PlaceholderIconType iconType)
    {
        wantedPlaceholders = intendedAmountOfPlaceholders;
        ShowPlaceholders();
        ActivatePlaceholders(iconType);
    }

    public void ActivatePlaceholders(PlaceholderIconType iconType)
    {
        wantedIcon = iconType;
        if (iconType == PlaceholderIconType.None)
        {
            placeholderIcon = null;
            foreach (var placeholder in placeholderList) placeholder.Deactivate();
            return;
        }
        atlasManagementSystem.GetSpriteFromUIAtlas(PlaceholderIconProvider.GetIcon(iconType).Name, sprite =>
        {
            // The sprite may arrive after another icon was requested.
            if (wantedIcon == iconType) ActivatePlaceholders(sprite);
        });
    }

    public void ActivatePlaceholders(Sprite sprite)
    {
        placeholderIcon = sprite;
        foreach (var placeholder in placeholderList) placeholder.SetIcon(sprite);
    }

    /// <summary>Returns how many of the others stand in front of a new card.</summary>
    protected virtual int PlaceOf(string id) => contents.Count;

    /// <summary>
    /// Updates which elements are near the visible part, so that a long list needs no more time and memory than a short one.
    /// </summary>
    protected override void Late()
    {
        var (content, window) = (ScrollRect.Content!.Rect, ScrollRect.Viewport.Rect);
        var view = (content.Position2, content.Size, window.Size);
        if (view != lastView) looksLeft = 2; // new elements have their position only after the next layout
        if (looksLeft == 0) return;
        (lastView, looksLeft) = (view, looksLeft - 1);
        var hasChanged = false;
        foreach (var card in contents.Values) hasChanged |= Look(card, window);
        foreach (var placeholder in placeholderList)
            if (placeholder.Object.Active) hasChanged |= Look(placeholder.Object, window);
        if (hasChanged) SightChanged?.Invoke();
    }

    /// <summary>
    /// Elements less than a window's width away also count as seen, so that their pictures are loaded before they become visible.
    /// </summary>
    private bool Look(SceneObject thing, UiRect window)
    {
        if (thing.Get<ISeen>() is not { } seen) return false;
        var from = window.PointToLocal(thing.Parent!.Place.PointToWorld(thing.Place.LocalPosition)).X;
        var isSeen = !ScrollRect.Sideways || from > window.Min.X - window.Width && from < window.Max.X + window.Width;
        if (seen.IsSeen == isSeen) return false;
        seen.IsSeen = isSeen;
        return true;
    }

    private void ShowPlaceholders()
    {
        looksLeft = 2;
        var free = wantedPlaceholders - contents.Count;
        while (placeholderList.Count < free)
        {
            var placeholder = CreationPlaceholder.Copy<CreationPlaceholder>(PlaceholderPlacementStrategy.GetNextTransform());
            if (placeholderIcon is not null) placeholder.SetIcon(placeholderIcon);
            placeholderList.Add(placeholder);
        }
        for (var i = 0; i < placeholderList.Count; i++) placeholderList[i].Object.Active = i < free;
    }
}
