using System.Collections;
using App.Atlases;
using App.Figures.Connecting;
using App.Figures.Updating;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace App.Figures.Pictures;

/// <summary>Shows on a figure's picture what the real figure shows on its display during an update.</summary>
public sealed class BellyScreenView : Component
{
    private IConnectionStateManager connections = null!;
    private IDeviceFlashManager flashManager = null!;
    private AtlasManagementSystem atlases = null!;
    private BellyScreenAnimationCollection animations = null!;
    private Routine? animation;

    [field: Designed] public Picture BellyScreen { get; set; } = null!;
    [field: Designed] public FigureToggle FigureToggle { get; set; } = null!;

    public void InjectDependencies(IConnectionStateManager connections, IDeviceFlashManager flashManager, AtlasManagementSystem atlases,
        BellyScreenAnimationCollection animations)
    {
        this.connections = connections;
        this.flashManager = flashManager;
        this.atlases = atlases;
        this.animations = animations;
    }

    public void Show(BellyScreenState state)
    {
        animation?.Stop();
        BellyScreen.Sprite = atlases.GetBellyScreenSprite($"{FigureToggle.FigureType}_{state}");
    }

    protected override void Enabled()
    {
        connections.OnFlashingStarted += FlashingStarted;
        flashManager.OnReconnectAttempt += Advertise;
        flashManager.OnFigureUpdateFailed += Failed;
        flashManager.OnFigureUpdated += Complete;
    }

    protected override void Disabled()
    {
        connections.OnFlashingStarted -= FlashingStarted;
        flashManager.OnReconnectAttempt -= Advertise;
        flashManager.OnFigureUpdateFailed -= Failed;
        flashManager.OnFigureUpdated -= Complete;
    }

    private void FlashingStarted(Promise flashing) => Show(BellyScreenState.Downloading);
    private void Failed(FlashingException error) => Show(BellyScreenState.Default);
    private void Complete() => Show(BellyScreenState.UpdateComplete);

    private void Advertise()
    {
        animation?.Stop();
        if (animations.GetStateAnimation(BellyScreenState.BluetoothAdvertising) is not { } moving
            || moving.GetFigureAnimation(FigureToggle.FigureType) is not { BellySprites.Count: > 0 } frames) return;
        animation = Run(Play(frames.BellySprites, moving.Interval));
    }

    private IEnumerator Play(IReadOnlyList<string> frames, float interval)
    {
        for (var frame = 0; ; frame = (frame + 1) % frames.Count)
        {
            BellyScreen.Sprite = atlases.GetBellyScreenSprite($"{FigureToggle.FigureType}_{frames[frame]}");
            yield return Wait.Seconds(interval);
        }
    }
}
