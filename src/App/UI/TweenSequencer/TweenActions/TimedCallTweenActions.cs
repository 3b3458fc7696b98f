using Engine.Controls;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.TweenSequencer.TweenActions;

// Calls at the beginning or at the end of a stretch of time, in each loop anew. Rewinding does not undo them.

/// <summary>Shows another sprite from the beginning on.</summary>
public sealed class ImageSpriteTweenAction : ATweenAction<Picture>
{
    [field: Designed] public Sprite? Sprite { get; set; }

    protected override Tween GetTween(Picture target) => new Sequence().AppendCall(() => target.Sprite = Sprite).AppendInterval(Duration);
}

/// <summary>Switches an object at the beginning.</summary>
public sealed class SceneObjectSetEnabledTweenAction : ATweenAction<SceneObject>
{
    public bool IsActive { get; set; }

    protected override Tween GetTween(SceneObject target) => new Sequence().AppendCall(() => target.Active = IsActive).AppendInterval(Duration);
}

/// <summary>Switches a component at the end.</summary>
public sealed class BehaviourSetEnabledTweenAction : ATweenAction<Component>
{
    public bool IsEnabled { get; set; }

    protected override Tween GetTween(Component target) => new Sequence().AppendInterval(Duration).AppendCall(() => target.On = IsEnabled);
}

/// <summary>Makes the designer's calls at the end.</summary>
public sealed class EventInvokeTweenAction : ATweenAction<Action>
{
    protected override Tween GetTween(Action target) => new Sequence().AppendInterval(Duration).AppendCall(target);
}

/// <summary>A gap.</summary>
public sealed class EmptyTweenAction : ATweenAction
{
    public float Duration { get; set; }

    public override Tween GetTween() => Tween.Nothing(Duration);
}
