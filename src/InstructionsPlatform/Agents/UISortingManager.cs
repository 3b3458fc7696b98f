using Foundation.Logging;

namespace InstructionsPlatform.Agents;

/// <summary>
/// The presentations with a canvas of their own, from back to front. After every change they are renumbered, so that their
/// canvases follow the list.
/// </summary>
public sealed class UISortingManager
{
    public const int SORTORDER_START = 1;
    public const int SORTORDER_NO_OVERRIDE = 0;

    private readonly List<SortUIObject> uiObjects = [];

    /// <summary>The sort order of the front-most presentation; the list must not be empty.</summary>
    public int MaxSortingOrder => uiObjects.Max(static entry => entry.SortOrder);

    /// <summary>Places a new presentation in the list.</summary>
    public void Process(IUIPresentationSortOrder instance, SortOrderArgument? sortOrderArgument)
    {
        if (sortOrderArgument is null)
        {
            InsertTop(instance);
            ZEKOLogger.LogDebug(ZORVPlatformLogCategories.Generic, $"No Sorting Override for {instance}. Inserting at: {uiObjects.Count}");
            return;
        }
        switch (sortOrderArgument.Insert)
        {
            case SortOrderArgument.InsertType.Bellow: InsertBellow(instance, sortOrderArgument.Target); break;
            case SortOrderArgument.InsertType.Above: InsertAbove(instance, sortOrderArgument.Target); break;
            case SortOrderArgument.InsertType.At: InsertAt(instance, sortOrderArgument.Index); break;
            case SortOrderArgument.InsertType.Bottom: InsertBottom(instance); break;
            case SortOrderArgument.InsertType.Top: InsertTop(instance); break;
            case SortOrderArgument.InsertType.NoOverride: instance.SetSortOrder(SORTORDER_NO_OVERRIDE); break;
            case SortOrderArgument.InsertType.Force: instance.SetSortOrder(sortOrderArgument.Index); break;
            default: ZEKOLogger.LogError(ZORVPlatformLogCategories.Generic, $"Unknown InsertType: {sortOrderArgument.Insert}"); break;
        }
    }

    public void InsertBellow(IUIPresentationSortOrder newItem, IUIPresentationSortOrder? targetItem) =>
        InsertWithOffset(newItem, targetItem, 0);
    public void InsertAbove(IUIPresentationSortOrder newItem, IUIPresentationSortOrder? targetItem) =>
        InsertWithOffset(newItem, targetItem, 1);
    public void InsertTop(IUIPresentationSortOrder newItem) => InsertAt(newItem, uiObjects.Count);
    public void InsertBottom(IUIPresentationSortOrder newItem) => InsertAt(newItem, 0);

    /// <param name="newIndex">Clamped to the ends of the list.</param>
    public void InsertAt(IUIPresentationSortOrder newItem, int newIndex)
    {
        uiObjects.Insert(Math.Clamp(newIndex, 0, uiObjects.Count), new(newItem));
        Renumber();
    }

    public void MoveToFront(IUIPresentationSortOrder item)
    {
        if (IndexOf(item) is var from && from < 0) return;
        Move(from, uiObjects.Count - 1);
    }

    /// <summary>Moves the item directly behind the target. Nothing happens unless both are in the list.</summary>
    public void MoveBellow(IUIPresentationSortOrder item, IUIPresentationSortOrder target) => MoveBeside(item, target, 0);

    /// <summary>Moves the item directly in front of the target. Nothing happens unless both are in the list.</summary>
    public void MoveAbove(IUIPresentationSortOrder item, IUIPresentationSortOrder target) => MoveBeside(item, target, 1);

    public void Remove(IUIPresentationSortOrder uiObject)
    {
        if (uiObjects.RemoveAll(entry => entry.UIObject == uiObject) > 0) Renumber();
    }

    /// <summary>Gives an entry another sort order until the list changes next.</summary>
    public void ForceSortOrder(IUIPresentationSortOrder uiObject, int sortOrder)
    {
        if (IndexOf(uiObject) is var at && at >= 0) uiObjects[at].Apply(sortOrder);
    }

    /// <summary>The hindmost presentation whose class has this name.</summary>
    public IUIPresentationSortOrder? GetFirstPresentationSortOrderByTypeName(string name) =>
        uiObjects.Find(entry => entry.UIObject.GetType().Name == name)?.UIObject;

    public void PrintAllSortOrders()
    {
        ZEKOLogger.LogInfo(ZORVPlatformLogCategories.Generic, nameof(PrintAllSortOrders));
        foreach (var entry in uiObjects)
            ZEKOLogger.LogInfo(ZORVPlatformLogCategories.Generic, $"SortOrder: {entry.SortOrder} UIObject: {entry.UIObject}");
    }

    private void InsertWithOffset(IUIPresentationSortOrder newItem, IUIPresentationSortOrder? targetItem, int offset)
    {
        if (targetItem is null)
            ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Generic, "UISorting Manager InsertWithOffset: targetItem is null");
        var target = IndexOf(targetItem);
        InsertAt(newItem, target < 0 ? uiObjects.Count : target + offset);
    }

    private void MoveBeside(IUIPresentationSortOrder item, IUIPresentationSortOrder target, int offset)
    {
        var (from, to) = (IndexOf(item), IndexOf(target));
        if (from < 0 || to < 0) return;
        if (from == to) Move(from, 0); // moving an item beside itself sends it to the back
        else Move(from, (from < to ? to - 1 : to) + offset);
    }

    private void Move(int from, int to)
    {
        var entry = uiObjects[from];
        uiObjects.RemoveAt(from);
        uiObjects.Insert(to, entry);
        Renumber();
    }

    private int IndexOf(IUIPresentationSortOrder? uiObject) => uiObjects.FindIndex(entry => entry.UIObject == uiObject);

    private void Renumber()
    {
        for (var i = 0; i < uiObjects.Count; i++) uiObjects[i].Apply(SORTORDER_START + i);
    }

    private sealed class SortUIObject(IUIPresentationSortOrder uiObject)
    {
        public IUIPresentationSortOrder UIObject => uiObject;
        public int SortOrder { get; private set; }

        public void Apply(int sortOrder)
        {
            SortOrder = sortOrder;
            uiObject.SetSortOrder(sortOrder);
        }
    }
}
