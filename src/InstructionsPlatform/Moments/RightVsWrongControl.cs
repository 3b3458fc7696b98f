using System.Numerics;
using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Explosions;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Moments;

internal sealed class RightVsWrongAgent() : Agent<IRightVsWrongControl, RightVsWrongOptions>(static (made, options) =>
    new RightVsWrongControl(made.Presentation<RightVsWrongPresentation>(), made.Parent, options));

/// <summary>Takes both pictures anew each time, and keeps them as long as they are shown.</summary>
public sealed class RightVsWrongControl : Control<RightVsWrongPresentation, Abstraction>, IRightVsWrongControl
{
    private readonly RightVsWrongOptions options;
    private RenderTarget? right, wrong;

    public RightVsWrongControl(RightVsWrongPresentation presentation, IMediator parent, RightVsWrongOptions options) : base(presentation, new(), parent)
    {
        this.options = options;
        presentation.HideImmediate();
    }

    public void Show(BiStep biStep, bool immediate, Action? onComplete = null)
    {
        Hide();
        if (options.ImageService is not { } images || biStep is not { HasRightVsWrong: true, ExtraViews: [var rightView, var wrongView, ..] })
        {
            onComplete?.Invoke();
            return;
        }
        (right, wrong) = (Take(rightView), Take(wrongView));
        options.ExplosionsManager.SetExplosions(biStep.CurrentView);
        options.ExplosionsManager.ApplyExplosions(ExplosionMask.All);
        Presentation.Show(right, wrong, immediate, onComplete);

        RenderTarget Take(ViewInfo view) => images.GetViewInfoSnapshot(view, null, SnapshotSettings.Default with
        {
            OverrideTextureSize = options.ImageResolution, OverrideExplosionMask = ExplosionMask.NoArrows, ClearBackground = true,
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
}
