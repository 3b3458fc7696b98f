using Engine.Controls;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace UiTools.TweenSequencer.TweenActions;

// These actions make a call at the beginning or at the end of their duration, again in each loop. Rewinding does not undo the calls.

/// <summary>Changes the sprite at the beginning.</summary>
public sealed class ImageSpriteTweenAction : ATweenAction<Picture>
{
    [field: Designed] public Sprite? Sprite { get; set; }

    protected override Tween GetTween(Picture target) => new Sequence().AppendCall(() => target.Sprite = Sprite).AppendInterval(Duration);
}

/// <summary>Switches an object on or off at the beginning.</summary>
public sealed class SceneObjectSetEnabledTweenAction : ATweenAction<SceneObject>
{
    public bool IsActive { get; set; }

    protected override Tween GetTween(SceneObject target) =>
        new Sequence().AppendCall(() => target.Active = IsActive).AppendInterval(Duration);
}

/// <summary>Switches a component on or off at the end.</summary>
public sealed class BehaviourSetEnabledTweenAction : ATweenAction<Component>
{
    public bool IsEnabled { get; set; }

    protected override Tween GetTween(Component target) => new Sequence().AppendInterval(Duration).AppendCall(() => target.On = IsEnabled);
}

/// <summary>Runs the action that the designer has set, at the end.</summary>
public sealed class EventInvokeTweenAction : ATweenAction<Action>
{
    protected override Tween GetTween(Action target) => new Sequence().AppendInterval(Duration).AppendCall(target);
}

/// <summary>A pause.</summary>
public sealed class EmptyTweenAction : ATweenAction
{
    public float Duration { get; set; }

    public override Tween GetTween() => Tween.Nothing(Duration);
}
