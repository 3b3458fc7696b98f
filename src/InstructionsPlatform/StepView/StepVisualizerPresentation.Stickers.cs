using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.StepView.Stickers;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepView;

// Animates stickers, which are applied one after another.
public sealed partial class StepVisualizerPresentation
{
    private const float Lifted = 0.99f, LayingTime = 0.99f;

    /// <summary>The fraction of the delay for which a lifted sticker is visible before it is applied.</summary>
    private const float DelayShare = 1 / 9f;

    /// <summary>The time in which a finger strokes a sticker flat, at the end of its way.</summary>
    private const float PressingTime = 0.3f;

    private readonly Dictionary<SceneBrick, StickerAnimationController> stickers = [];

    /// <summary>Raised when a sticker is being pressed down, unless its animation is skipped.</summary>
    public event Action? StickerPressed;

    private Effect StickerAnimations => field ??= new(this);

    /// <summary>Prepares the animations for the stickers among the bricks.</summary>
    public void SetupStickers(IEnumerable<SceneBrick> bricks)
    {
        foreach (var brick in bricks)
            if (brick.IsStickerBrick
                && !stickers.ContainsKey(brick)
                && brick.Object.AllBelow<MeshView>(Inactive.Include)
                    .FindLast(static view => view.Name == "Shell") is { Mesh: not null } shell)
                stickers.Add(brick, new(shell));
    }

    /// <summary>
    /// Starts the animation of the stickers among the bricks. If <paramref name="animate"/> is false, all stickers are shown in
    /// their final state.
    /// </summary>
    public void ToggleStickerAnimations(IEnumerable<SceneBrick> bricks, bool animate, float delayDuration)
    {
        StickerAnimations.Finish();
        if (!animate) return;
        var sequence = new Sequence();
        foreach (var brick in bricks)
        {
            if (!stickers.TryGetValue(brick, out var sticker)) continue;
            sticker.IsShown = false;
            sequence.AppendCall(() =>
            {
                sticker.IsShown = true;
                sticker.Show(Lifted);
            }).AppendInterval(delayDuration * DelayShare)
                .Append(Tween.Over(LayingTime, part => sticker.Show(Lifted * (1 - part))).With(Ease.Linear));
            sequence.InsertCall(sequence.LoopLength - PressingTime, Press);
        }
        if (sequence.LoopLength > 0) StickerAnimations.Run(sequence);
    }

    /// <param name="skipToEnd">Whether the stickers are shown in their final state during the pause.</param>
    public void PauseStickerAnimations(bool skipToEnd)
    {
        StickerAnimations.Pause();
        if (skipToEnd && StickerAnimations.IsRunning)
            foreach (var sticker in stickers.Values) sticker.Show(0);
    }

    public void ResumeStickerAnimations() => StickerAnimations.Resume();

    private void Press()
    {
        if (!StickerAnimations.IsSkipping) StickerPressed?.Invoke();
    }

    private void ForgetStickers()
    {
        StickerAnimations.Finish();
        foreach (var sticker in stickers.Values) sticker.Dispose();
        stickers.Clear();
    }
}
