using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.Moments;

internal sealed class RightVsWrongAgent() : Agent<IRightVsWrongControl, RightVsWrongOptions>(static (made, options) =>
    new RightVsWrongControl(made.Presentation<RightVsWrongPresentation>(), made.Parent, options));

/// <summary>Shows two pictures, which are taken anew each time and released when they are hidden.</summary>
public sealed class RightVsWrongControl : Control<RightVsWrongPresentation, Abstraction>, IRightVsWrongControl
{
    /// <summary>
    /// The smallest movement that counts, and the smallest half size of the shown area, so that a small brick is shown with some
    /// neighbours; in centimetres.
    /// </summary>
    private const float Moved = 0.05f, LeastAround = 1.6f;

    /// <summary>The area that a picture shows, relative to the box that it has to fit.</summary>
    private const float RoomAround = 2;

    private readonly RightVsWrongOptions options;
    private RenderTarget? right, wrong;

    public RightVsWrongControl(RightVsWrongPresentation presentation, IMediator parent, RightVsWrongOptions options)
        : base(presentation, new(), parent)
    {
        this.options = options;
        presentation.HideImmediate();
    }

    public void Show(BiStep biStep, bool immediate, Action? onComplete = null)
    {
        Hide();
        if (options.ImageService is not { } images
            || biStep is not { HasRightVsWrong: true, ExtraViews: [var rightView, var wrongView, ..] })
        {
            onComplete?.Invoke();
            return;
        }
        var difference = FindDifference(rightView, wrongView);
        (right, wrong) = (Take(rightView), Take(wrongView));
        options.ExplosionsManager.SetExplosions(biStep.CurrentView);
        options.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
        Presentation.Show(right, wrong, immediate, onComplete);

        RenderTarget Take(ViewInfo view) => images.GetViewInfoSnapshot(view, null, SnapshotSettings.Default with
        {
            OverrideTextureSize = options.ImageResolution,
            OverrideExplosionMask = ExplosionMask.NoArrows,
            ClearBackground = true,
            Fitting = difference,
            RecalculateFitting = difference is null,
        });
    }

    public void Hide()
    {
        var (oldRight, oldWrong) = (right, wrong);
        (right, wrong) = (null, null);
        Presentation.HideImmediate();
        oldRight?.Dispose();
        oldWrong?.Dispose();
    }

    public Vector3 GetSignsPosition() => Presentation.SignsAnchor.Position;

    protected override void OnDispose() => Hide();

    /// <summary>
    /// Returns the box for both pictures: around the bricks that differ, and centred on the whole model if it fits in. Returns
    /// null if no brick differs.
    /// </summary>
    private Fitting? FindDifference(ViewInfo rightView, ViewInfo wrongView)
    {
        var (here, there) = (PlacesIn(rightView), PlacesIn(wrongView));
        Bounds? moved = null, model = null;
        foreach (var (brick, place) in here)
        {
            model = model?.With(place) ?? place;
            if (there.TryGetValue(brick, out var other)
                && Vector3.Distance(place.Center, other.Center) + Vector3.Distance(place.HalfSize, other.HalfSize) > Moved)
                moved = (moved?.With(place) ?? place).With(other);
        }
        if (moved is not { } near || model is not { } all) return null;
        near = near with { HalfSize = Vector3.Max(near.HalfSize, new(LeastAround)) };
        return new(all.Size.Length() < near.Size.Length() * RoomAround ? near with { Center = all.Center } : near);
    }

    private Dictionary<SceneBrick, Bounds> PlacesIn(ViewInfo view)
    {
        options.ExplosionsManager.SetTemporaryExplosions(view, ExplosionMask.NoArrows);
        try
        {
            return view.ActiveBricks.ToDictionary(static brick => brick,
                static brick => BoundsUtils.CalculateBounds(brick.Renderers, includeSkin: true) ?? default);
        }
        finally { options.ExplosionsManager.RevertTemporaryExplosions(); }
    }
}
