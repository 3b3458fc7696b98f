using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Navigation.Transitions;

/// <summary>
/// A designer's animation of a screen or a bar. Each feature lists its own in a template labelled "transition"; the view
/// keeps a copy of each, which animates one object at a time.
/// </summary>
public abstract class TransitionConfigBase
{
    public required TransitionConfigType Type { get; init; }

    /// <summary>After it, nobody waits for what the leaving screen cleans up.</summary>
    public bool IgnoreAsynchronousCleanup { get; init; }

    /// <summary>Played also where the change would leave it out.</summary>
    public bool AlwaysPlayOut { get; init; }

    public bool IsPlaying { get; protected set; }

    /// <summary>False if it animates something already.</summary>
    public virtual bool Init(SceneObject transitioning, UiRect screen, Shape fadeLayerImage)
    {
        if (IsPlaying) return false;
        IsPlaying = true;
        return true;
    }

    /// <summary>One frame; true when it is over.</summary>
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
