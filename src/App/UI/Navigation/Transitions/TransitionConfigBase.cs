using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.Navigation.Transitions;

/// <summary>
/// An animation of a screen or a bar. Each feature lists its own in a template labelled "transition"; the view keeps a copy of each, which
/// animates one object at a time.
/// </summary>
public abstract class TransitionConfigBase
{
    public required TransitionConfigType Type { get; init; }

    /// <summary>If true, the change does not wait for the asynchronous cleanup of the leaving screen.</summary>
    public bool IgnoreAsynchronousCleanup { get; init; }

    /// <summary>If true, the animation is played even where the change would skip it.</summary>
    public bool AlwaysPlayOut { get; init; }

    public bool IsPlaying { get; protected set; }

    /// <summary>Whether the object is at once where it will be.</summary>
    public virtual bool IsStill => false;

    /// <summary>The colour that hides all screens at first; null if they are visible.</summary>
    public virtual Color? BeginColor => null;

    /// <summary>The colour that hides all screens in the end; null if they are visible.</summary>
    public virtual Color? EndColor => null;

    /// <summary>Returns false if it is already animating an object.</summary>
    public virtual bool Init(SceneObject transitioning, UiRect screen, Shape fadeLayerImage)
    {
        if (IsPlaying) return false;
        IsPlaying = true;
        return true;
    }

    /// <summary>Advances by one frame; returns true when the animation has ended.</summary>
    public virtual bool Animate() => true;

    public virtual void End() => IsPlaying = false;

    public TransitionConfigBase Copy()
    {
        var copy = (TransitionConfigBase)MemberwiseClone();
        copy.IsPlaying = false;
        return copy;
    }

    public override string ToString() => Type.ToString();
}
