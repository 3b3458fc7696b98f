using Engine.Layout;
using Engine.Objects;

namespace App.UI.Layout;

/// <summary>Takes over the size of another element.</summary>
public interface IUiSizeRepresentative
{
    void SetWidth(float width);
    void SetHeight(float height);

    /// <summary>Null if there is no element to size.</summary>
    SceneObject? Component { get; }
}

/// <summary>Requests the size from its layout group.</summary>
public sealed class RepresentativeLayoutElement(SizeHints? representative) : IUiSizeRepresentative
{
    [Designed] private SizeHints? representative = representative;

    public SceneObject? Component => representative?.Object;
    public void SetWidth(float width) => representative?.Width = width;
    public void SetHeight(float height) => representative?.Height = height;
}

/// <summary>Sets the size at once, independent of the anchors.</summary>
public sealed class RepresentativeRectTransform(UiRect? representative) : IUiSizeRepresentative
{
    [Designed] private UiRect? representative = representative;

    public SceneObject? Component => representative?.Object;
    public void SetWidth(float width) => representative?.SetWidth(width);
    public void SetHeight(float height) => representative?.SetHeight(height);
}
