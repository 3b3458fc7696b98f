using System.Numerics;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepView;

// Animates new bricks, which fly to their places one after another.
public sealed partial class StepVisualizerPresentation
{
    private const float BrickAnimationDuration = 0.6f, DelayBetweenBrickAnimations = 0.5f, SwapMovementDuration = 0.35f,
        SwapPauseDuration = 1, GrowDuration = BrickAnimationDuration / 5, SmallestBrick = 0.05f;

    /// <summary>Raised when a visible brick reaches its place, unless its flight is skipped.</summary>
    public event Action? BrickLanded;

    private Effect BrickAnimations => field ??= new(this);

    public void PlayBricksAnimations(IReadOnlyList<SceneBrickAnimationData>? animations)
    {
        BrickAnimations.Finish();
        if (animations is not { Count: > 0 }) return;
        foreach (var one in animations) VisibilityManager.SetVisibility(one.Brick, SceneBrickVisibility.Hidden);
        var sequence = new Sequence();
        var start = 0f;
        foreach (var (brick, home, away) in Flights(animations))
        {
            sequence.InsertCall(start, () =>
            {
                brick.Place.Position = away;
                Reveal(brick);
            }).Insert(start, Fly(brick.Place, away, home, BrickAnimationDuration, LandingEase()))
                .Insert(start, Grow(brick.Place))
                .InsertCall(start + BrickAnimationDuration, () => Land(brick));
            start += DelayBetweenBrickAnimations;
        }
        if (start > 0) BrickAnimations.Run(sequence);
    }

    /// <summary>Moves the bricks out again, the last one first, and back in. It has no effect while bricks are still flying.</summary>
    public void ReplayBricksAnimations(IReadOnlyList<SceneBrickAnimationData>? animations)
    {
        if (BrickAnimations.IsRunning || animations is not { Count: > 0 }) return;
        const float delay = DelayBetweenBrickAnimations / 2, duration = BrickAnimationDuration / 2;
        var flights = Flights(animations);
        if (flights.Count == 0) return;
        var sequence = new Sequence();
        for (var i = 0; i < flights.Count; i++)
        {
            var (brick, home, away) = flights[i];
            sequence.Insert((flights.Count - 1 - i) * delay, Fly(brick.Place, home, away, duration, Ease.InOutSine));
            sequence.Insert((flights.Count + 1 + i) * delay, Fly(brick.Place, away, home, duration, LandingEase()))
                .InsertCall((flights.Count + 1 + i) * delay + duration, () => Land(brick));
        }
        BrickAnimations.Run(sequence);
    }

    public void DoExpandAnimation(IReadOnlyList<SwapAnimationKeyframe> keyframes, Action<StepCameraData, float> moveCamera)
    {
        BrickAnimations.Finish();
        if (keyframes.Count == 0) return;
        var sequence = new Sequence();
        foreach (var (parts, camera) in keyframes)
        {
            (Vector3 Position, Quaternion Rotation)[] from = [];
            sequence.AppendCall(() =>
            {
                from = [.. parts.Select(static one => (one.Part.Place.Position, one.Part.Place.Rotation))];
                moveCamera(camera, SwapMovementDuration);
            }).Append(Tween.Over(SwapMovementDuration, passed =>
            {
                for (var i = 0; i < from.Length; i++)
                {
                    var (end, place) = (parts[i], parts[i].Part.Place);
                    place.Rotation = passed < 1 ? Turn.Blend(from[i].Rotation, end.FinalRotation, passed) : end.FinalRotation;
                    place.Position = passed < 1 ? Vector3.Lerp(from[i].Position, end.FinalPosition, passed) : end.FinalPosition;
                }
            }).With(Ease.InOutQuad)).AppendInterval(SwapPauseDuration);
        }
        BrickAnimations.Run(sequence);
    }

    /// <summary>Moves all flying bricks to their places at once.</summary>
    public void StopBricksAnimations() => BrickAnimations.Finish();

    /// <summary>Shows bricks without a flight direction at once, and returns start and end of the flight for the others.</summary>
    private List<(SceneBrick Brick, Vector3 Home, Vector3 Away)> Flights(IReadOnlyList<SceneBrickAnimationData> animations)
    {
        var flights = new List<(SceneBrick, Vector3, Vector3)>();
        foreach (var (brick, direction, distance) in animations)
        {
            if (direction == BrickAnimationDirection.None) Reveal(brick);
            else flights.Add((brick, brick.Place.Position,
                brick.Place.Position + WayOf(brick.Object.Children[0].Place, direction) * distance));
        }
        return flights;
    }

    private void Land(SceneBrick brick)
    {
        if (!BrickAnimations.IsSkipping && shouldShowBricks.Contains(brick)) BrickLanded?.Invoke();
    }

    private void Reveal(SceneBrick brick)
    {
        if (!shouldShowBricks.Contains(brick)) return; // hidden in the meantime
        VisibilityManager.SetVisibility(brick, SceneBrickVisibility.Visible);
        Camera.ApplyOutline([brick], []);
    }

    private static Tween Fly(Place place, Vector3 from, Vector3 to, float duration, Ease ease) =>
        Tween.Over(duration, part => place.Position = part < 1 ? Vector3.Lerp(from, to, part) : to).With(ease);

    /// <summary>A flight may begin within the view, where no brick may appear from one frame to the next.</summary>
    private static Tween Grow(Place place) =>
        Tween.Over(GrowDuration, part => place.LocalScale = new(part < 1 ? MathF.Max(part, SmallestBrick) : 1)).With(Ease.OutSine);

    /// <summary>One landing in a thousand bounces.</summary>
    private static Ease LandingEase() => Chance.Below(1000) == 0 ? Ease.OutBounce : Ease.InOutSine;

    internal static Vector3 WayOf(Place place, BrickAnimationDirection direction) => direction switch
    {
        BrickAnimationDirection.Up => place.Up,
        BrickAnimationDirection.Down => -place.Up,
        BrickAnimationDirection.Right => place.Right,
        BrickAnimationDirection.Left => -place.Right,
        BrickAnimationDirection.Forward => place.Forward,
        BrickAnimationDirection.Back => -place.Forward,
        _ => throw new ArgumentOutOfRangeException(nameof(direction), direction, null),
    };
}
