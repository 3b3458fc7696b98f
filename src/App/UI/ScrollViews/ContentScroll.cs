using System.Numerics;
using App.Atlases;
using App.SocialContent;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;
using Foundation.Logging;

namespace App.UI.ScrollViews;

/// <summary>
/// Shows cards, each known by an id. Cards that are taken out wait, switched off, to be used again. Empty tiles can
/// stand in their places.
/// </summary>
public class ContentScroll : Component
{
    private static readonly IMoskLogger logger = new MoskLogger<ContentScroll>();

    private readonly List<SceneObject> contentsPool = [];
    private readonly List<CreationPlaceholder> placeholderList = [];
    private readonly OrderedDictionary<string, SceneObject> contents = [];
    private AtlasManagementSystem atlasManagementSystem = null!;
    private PlaceholderIconType wantedIcon;

    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;
    [field: Designed] public Template CreationPlaceholder { get; set; } = null!;
    [field: Designed] public CardPlacingStrategy PlaceholderPlacementStrategy { get; set; } = null!;
    [field: Designed] public CardPlacingStrategy ButtonPlacementStrategy { get; set; } = null!;
    [field: Designed] public PlaceholderIconProvider PlaceholderIconProvider { get; set; } = null!;

    /// <summary>The cards that are shown, in the order in which they came.</summary>
    public IReadOnlyDictionary<string, SceneObject> Contents => contents;
    public int ContentCount => contents.Count;
    public bool HasContent => contents.Count > 0;

    public void Setup(AtlasManagementSystem atlasManagementSystem) => this.atlasManagementSystem = atlasManagementSystem;

    /// <summary>
    /// A card of that kind: one that waited, where it stood before, or a new copy of the template. What is shown already
    /// is not shown twice.
    /// </summary>
    public T AddContent<T>(string id, Template template) where T : class
    {
        if (GetContentAs<T>(id) is { } known) return known;
        var parent = ButtonPlacementStrategy.GetNextTransform();
        var reused = contentsPool.FindLast(static card => card.Get<T>() is not null);
        if (reused is not null)
        {
            reused.Active = true;
            contentsPool.Remove(reused);
        }
        var card = reused ?? template.Copy(parent);
        contents.Add(id, card);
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
        contentsPool.Add(card);
        card.Active = false;
        card.ChildIndex = 0;
        logger.Verbose($"Content with the key {key} was removed from the contents list.");
    }

    public virtual void ClearContent(bool resetPosition)
    {
        // From the last to the first, so that they come back in their order.
        while (contents.Count > 0) RemoveContent(contents.GetAt(contents.Count - 1).Key);
        if (resetPosition) ResetPosition();
    }

    public void ResetPosition() => ScrollRect.Position = Vector2.Zero;

    /// <summary>Shows so many empty tiles, all with one icon.</summary>
    public void HandlePlaceholders(int intendedAmountOfPlaceholders, PlaceholderIconType iconType)
    {
        while (placeholderList.Count < intendedAmountOfPlaceholders)
            placeholderList.Add(CreationPlaceholder.Copy<CreationPlaceholder>(PlaceholderPlacementStrategy.GetNextTransform()));
        for (var i = 0; i < placeholderList.Count; i++) placeholderList[i].Object.Active = i < intendedAmountOfPlaceholders;
        ActivatePlaceholders(iconType);
    }

    public void ActivatePlaceholders(PlaceholderIconType iconType)
    {
        wantedIcon = iconType;
        if (iconType == PlaceholderIconType.None)
        {
            foreach (var placeholder in placeholderList) placeholder.Deactivate();
            return;
        }
        atlasManagementSystem.GetSpriteFromUIAtlas(PlaceholderIconProvider.GetIcon(iconType).Name, sprite =>
        {
            // The pictures may come only when another icon is wanted.
            if (wantedIcon == iconType) ActivatePlaceholders(sprite);
        });
    }

    public void ActivatePlaceholders(Sprite sprite)
    {
        foreach (var placeholder in placeholderList) placeholder.SetIcon(sprite);
    }
}
