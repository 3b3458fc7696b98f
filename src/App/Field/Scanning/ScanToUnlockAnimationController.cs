using System.Numerics;
using App.Figures.Pictures;
using App.Toys;
using DeviceSdk.Figures;
using Engine;
using Engine.Motion;
using Engine.Objects;

namespace App.Field.Scanning;

/// <summary>Selects the figure that demonstrates the scan: the connected one, or each of the three in turn.</summary>
public sealed class ScanToUnlockAnimationController : Component
{
    private const int FigureTypes = 3;

    private IFigureModelManager figureModelManager = null!;
    private int figureSpriteLoop;
    private (Vector2 Place, Quaternion Rotation, Vector3 Scale) start;

    [field: Designed] public StateAnimator Animator { get; set; } = null!;
    [field: Designed] public FigureImageSelector FigureImageSelector { get; set; } = null!;
    [field: Designed] public UiRect HandWithFigure { get; set; } = null!;
    [field: Designed] public SkuUnlockBubble SkuUnlockBubble { get; set; } = null!;

    public void InjectDependencies(IFigureModelManager figureModelManager) => this.figureModelManager = figureModelManager;

    protected override void Created()
    {
        start = (HandWithFigure.Position2, HandWithFigure.LocalRotation, HandWithFigure.LocalScale);
        SkuUnlockBubble.OnUnboxAnimationDone += AnimateOut;
        SkuUnlockBubble.OnCharacterTweenInAnimationDone += AnimateIn;
    }

    protected override void Enabled() => figureModelManager.ConnectedSubscription.Subscribe(SetConnectedFigure);

    protected override void Disabled()
    {
        figureModelManager.ConnectedSubscription.Unsubscribe(SetConnectedFigure);
        (HandWithFigure.Position2, HandWithFigure.LocalRotation, HandWithFigure.LocalScale) = start;
        figureSpriteLoop = 0;
    }

    protected override void Destroyed()
    {
        if (!SkuUnlockBubble.Exists()) return;
        SkuUnlockBubble.OnUnboxAnimationDone -= AnimateOut;
        SkuUnlockBubble.OnCharacterTweenInAnimationDone -= AnimateIn;
    }

    private void SetConnectedFigure(string deviceId, FigureConnectedState state) => ShowFigure();

    private void ShowFigure()
    {
        if (figureModelManager.FigureModels is [var first, ..])
            FigureImageSelector.SetFigureSprite(OutfitValue.NormalOutfit, first.FigureType);
        else FigureImageSelector.SetFigureSprite(OutfitValue.NormalOutfit, FigureType.Pelto + figureSpriteLoop++ % FigureTypes);
    }

    private void AnimateIn()
    {
        ShowFigure();
        Animator.SetTrigger("In");
    }

    private void AnimateOut() => Animator.SetTrigger("Out");
}
