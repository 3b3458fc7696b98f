using Engine.Layout;
using Engine.Objects;

namespace App.UI.Layout;

/// <summary>Takes on another element's size.</summary>
public interface IUiSizeRepresentative
{
    void SetWidth(float width);
    void SetHeight(float height);

    /// <summary>None when it has nothing to size.</summary>
    SceneObject? Component { get; }
}

/// <summary>Asks its group for that size.</summary>
public sealed class RepresentativeLayoutElement(SizeHints? representative) : IUiSizeRepresentative
{
    [Designed] private SizeHints? representative = representative;

    public SceneObject? Component => representative?.Object;
    public void SetWidth(float width) => representative?.Width = width;
    public void SetHeight(float height) => representative?.Height = height;
}

/// <summary>Has that size at once, wherever its anchors are.</summary>
public sealed class RepresentativeRectTransform(UiRect? representative) : IUiSizeRepresentative
{
    [Designed] private UiRect? representative = representative;

    public SceneObject? Component => representative?.Object;
    public void SetWidth(float width) => representative?.SetWidth(width);
    public void SetHeight(float height) => representative?.SetHeight(height);
}
