using System.Numerics;
using Engine.Controls;
using Engine.Input;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>
/// Sinks parts of a button while it is pressed. Their resting positions are measured at each press, as their size follows the text.
/// </summary>
public sealed class ExpandableButtonAnimation : Component, ITakesPresses
{
    /// <summary>A part, and the offset by which it sinks.</summary>
    public sealed record AnimationGroup(SceneObject Target, Vector3 LocalPositionOffset)
    {
        [field: Designed] public SceneObject Target { get; init; } = Target;
    }

    private readonly Dictionary<AnimationGroup, float> originDictionary = [];
    private readonly Dictionary<AnimationGroup, Tween> tweenDictionary = [];
    private Button button = null!;
    private bool isDown;

    [field: Designed] public AnimationGroup[] AnimationGroups { get; set; } = [];

    /// <summary>In seconds.</summary>
    [field: Designed] public float AnimationLength { get; set; } = MotionStyle.Press;

    void ITakesPresses.Pressed(Pointer pointer)
    {
        if (!button.Usable) return;
        isDown = true;
        Setup();
        foreach (var group in AnimationGroups)
        {
            Stop(group);
            MoveTo(group, originDictionary[group]);
            Start(group, originDictionary[group] - group.LocalPositionOffset.Y);
        }
    }

    void ITakesPresses.Released(Pointer pointer)
    {
        // A button that was switched off while pressed still rises, or it would rest lower from then on.
        if (!isDown) return;
        isDown = false;
        foreach (var group in AnimationGroups)
        {
            Stop(group);
            Start(group, originDictionary[group]);
        }
    }

    protected override void Created() => button = Get<Button>()!;

    protected override void Disabled()
    {
        isDown = false;
        foreach (var (group, tween) in tweenDictionary)
        {
            tween.Kill();
            MoveTo(group, originDictionary[group]);
        }
        tweenDictionary.Clear();
    }

    private void Setup()
    {
        // While a part is moving, its position is not its resting position.
        foreach (var tween in tweenDictionary.Values)
            if (tween is { IsActive: true, IsPlaying: true }) return;
        tweenDictionary.Clear();
        foreach (var group in AnimationGroups) originDictionary[group] = group.Target.Place.LocalPosition.Y;
    }

    private void Stop(AnimationGroup group)
    {
        if (tweenDictionary.TryGetValue(group, out var tween)) tween.Kill();
    }

    private void Start(AnimationGroup group, float y) => tweenDictionary[group] =
        Tween.To(() => group.Target.Place.LocalPosition.Y, value => MoveTo(group, value), y, AnimationLength).On(group.Target);

    private static void MoveTo(AnimationGroup group, float y) =>
        group.Target.Place.LocalPosition = group.Target.Place.LocalPosition with { Y = y };
}
