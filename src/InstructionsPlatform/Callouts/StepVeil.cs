using Engine.Layout;
using Engine.Objects;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Callouts;

/// <summary>
/// The canvas of a veil that makes the step's model pale behind a card. Unlike the card, it lies behind the panels and the close button.
/// </summary>
internal sealed class StepVeil : Component, IUIPresentationSortOrder
{
    private UISortingManager? manager;

    public void SetSortOrder(int sortOrder) => Get<Canvas>()!.Order = sortOrder;
    public int GetSortOrder() => Get<Canvas>()!.Order ?? UISortingManager.SORTORDER_NO_OVERRIDE;
    public UISortingManager? GetSortingManager() => manager;

    /// <summary>Moves the veil behind the hindmost presentation of this class, if there is one.</summary>
    public void PutBehind<T>(UISortingManager? presentations) where T : Presentation
    {
        if (presentations?.GetFirstPresentationSortOrderByTypeName(typeof(T).Name) is not { } front) return;
        manager = presentations;
        presentations.InsertBellow(this, front);
    }

    /// <summary>Must be called by the owner: an object that was never active is not told of its end.</summary>
    public void LeaveOrder() => manager?.Remove(this);
}
