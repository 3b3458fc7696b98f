/*
 * Animates the product picture between a given screen position and its place, and fades the screen
 * out when loading is done. FlyIn and FlyOut both run through Fly, which calls a function with a
 * part from 0 to 1. At most one animation is kept, in flight, with its task source in landing;
 * starting another, or calling Show or Hide, goes through StopFlight, which cancels the unfinished
 * task.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Motion;

namespace InstructionsPlatform.Chrome.LoadingScreen;

// Moves the picture in from where it was tapped, and back.
public sealed partial class LoadingScreenPresentation
{
    private const double FloatLoadImageTime = 0.7, UntilReady = 0.5, StaysFor = 3;
    private static readonly Curve curve = Curve.Smooth();

    private Tween? flight;
    private TaskCompletionSource? landing;

    /// <summary>The picture grows while it moves to its place, and the background fades in around it.</summary>
    public Task FlyIn(Vector2 imageSize, Vector2 from, CancellationToken cancellationToken)
    {
        // The place and size are read before Fly resets them, so the picture must already be at
        // rest, as it is after Show.
        var shown = Product.Rect.Size * new Vector2(Product.Rect.WorldScale.X, Product.Rect.WorldScale.Y);
        // The larger ratio wins: a 200 by 100 image and a shown size of 400 by 400 give 0.5 and
        // 0.25, so the picture starts at scale 0.5.
        var scale = MathF.Max(imageSize.X / shown.X, imageSize.Y / shown.Y);
        var rest = Product.Rect.Position;
        return Fly(part =>
        {
            // Checked at each step. With a token that is already cancelled, the first call in Fly
            // ends the task and no tween starts.
            if (cancellationToken.IsCancellationRequested)
            {
                landing?.TrySetCanceled(cancellationToken);
                flight?.Kill();
                return;
            }
            SetFlight(Vector3.Lerp(new(from, rest.Z), rest, part), float.Lerp(scale, 1, part), part);
        });
    }

    public async Task FlyOut(Vector2 to)
    {
        // Read before Fly resets the picture, so that a flight back starts from wherever an
        // interrupted flight in had got to.
        var (at, scale, ground) = (Product.Rect.Position, Product.Rect.LocalScale.X, Ground.Opacity);
        await Fly(part => SetFlight(Vector3.Lerp(at, new(to, at.Z), part), float.Lerp(scale, 0.2f, part), ground * (1 - part)));
        // Not reached if the flight is interrupted, since the await then throws; a screen that was
        // shown again stays visible.
        Hide();
    }

    public Task HideAfterFinished()
    {
        if (!Object.ActiveInScene) return Task.CompletedTask;
        StopFlight();
        var ready = landing = new();
        // The task completes after 0.5 seconds, the fade begins 3 seconds later and takes 0.7, so
        // the screen goes after 4.2 seconds.
        flight = new Sequence().AppendInterval(UntilReady).AppendCall(() => ready.TrySetResult()).AppendInterval(StaysFor)
            .Append(Tween.To(() => Whole.Opacity, value => Whole.Opacity = value, 0, FloatLoadImageTime)).On(this)
            .WhenCompleted(() => Hide());
        return ready.Task;
    }

    /// <summary>Puts everything back in its place and cancels the task of a running flight.</summary>
    private void StopFlight()
    {
        flight?.Kill();
        landing?.TrySetCanceled();
        (flight, landing) = (null, null);
        Whole.Opacity = 1;
        SetFlight(null, 1, 1);
    }

    private Task Fly(Action<float> show)
    {
        StopFlight();
        var landed = landing = new();
        // Applies the start at once, so that the picture is not seen at rest before the first step
        // of the tween.
        show(0);
        if (!landed.Task.IsCompleted)
            flight = Tween.Over(FloatLoadImageTime, part => show(curve.At(part))).On(this).WhenCompleted(() => landed.TrySetResult());
        return landed.Task;
    }

    private void SetFlight(Vector3? position, float scale, float ground)
    {
        if (position is { } world) Product.Rect.Position = world;
        else Product.Rect.Position2 = Vector2.Zero;
        Product.Rect.LocalScale = new(scale, scale, 1);
        Ground.Opacity = ground;
        // The row of bricks is seen only while the background is fully opaque, so it is absent
        // during a flight.
        Bricks[0].Object.Parent!.Active = ground == 1;
    }
}
