using Engine.Layout;
using Engine.Objects;

namespace InstructionsPlatform.Agents;

/// <summary>Gives any element with a canvas a position in the order of the presentations.</summary>
public class UIItemSortOrder : Component, IUIPresentationSortOrder
{
    private const int NoOverride = -1;

    [Designed] private int sortOrder;
    private UISortingManager? sortingManager;

    private Canvas? Canvas => field ??= Get<Canvas>();

    /// <param name="sortOrder">
    /// −1 draws the element in the order of the hierarchy; every other number, including 0, is a sort order.
    /// </param>
    public virtual void SetSortOrder(int sortOrder)
    {
        this.sortOrder = sortOrder;
        if (Canvas is { } canvas) canvas.Order = sortOrder == NoOverride ? null : sortOrder;
    }

    public virtual int GetSortOrder() => sortOrder;
    public virtual UISortingManager? GetSortingManager() => sortingManager;
    public void SetSortingManager(UISortingManager manager) => sortingManager = manager;

    public void DisableSortOrder()
    {
        if (Canvas is { } canvas) canvas.Order = null;
    }

    protected override void Enabled() => SetSortOrder(sortOrder);
    protected override void Destroyed() => sortingManager?.Remove(this);
}
