using Engine.Objects;

namespace Engine.Layout;

public enum Axis { Horizontal, Vertical }

/// <summary>The sizes that an object asks for along one axis; −1 is unset.</summary>
public readonly record struct SizeWish(float Minimum, float Preferred, float Flexible)
{
    public const float Unset = -1;

    public static readonly SizeWish None = new(Unset, Unset, Unset);

    /// <summary>Combines the wishes of all components on the object; hints take precedence over the contents.</summary>
    internal static SizeWish Of(UiRect rect, Axis axis)
    {
        var (all, hints) = (None, None);
        var components = rect.Object.ComponentList;
        for (var i = 0; i < components.Count; i++)
        {
            if (!components[i].On || components[i] is not ISized sized) continue;
            var wish = Ask(sized, axis);
            if (sized is SizeHints) hints = wish;
            else all = new(Math.Max(all.Minimum, wish.Minimum), Math.Max(all.Preferred, wish.Preferred),
                Math.Max(all.Flexible, wish.Flexible));
        }
        var preferred = hints.Preferred >= 0 ? hints.Preferred : all.Preferred;
        var minimum = hints.Minimum >= 0 ? hints.Minimum : hints.Preferred >= 0 ? Math.Min(all.Minimum, preferred) : all.Minimum;
        return new(minimum, Math.Max(minimum, preferred), hints.Flexible >= 0 ? hints.Flexible : all.Flexible);
    }

    private static SizeWish Ask(ISized sized, Axis axis)
    {
        try { return sized.WishFor(axis); }
        catch (Exception error)
        {
            EngineLog.Error(error, sized);
            return None;
        }
    }
}

/// <summary>A component that reports how large its object should be. Heights are asked for when the width is final.</summary>
public interface ISized
{
    SizeWish WishFor(Axis axis);
}

/// <summary>A component that sets the size of its own object.</summary>
public interface IFitter
{
    void Fit(Axis axis);
}

/// <summary>A component that places the children of its object.</summary>
public interface IArranger
{
    void Arrange(Axis axis);
}
