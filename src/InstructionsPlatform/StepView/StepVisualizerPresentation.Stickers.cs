using Engine;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.StepView.Stickers;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepView;

// Stickers are laid down one after another.
public sealed partial class StepVisualizerPresentation
{
    private const float Lifted = 0.99f, LayingTime = 0.99f;

    /// <summary>Of the seconds that a sticker is to wait, so much does it hang there before it is laid down.</summary>
    private const float DelayShare = 1 / 9f;

    private readonly Dictionary<SceneBrick, StickerAnimationController> stickers = [];

    private Effect StickerAnimations => field ??= new(this);

    /// <summary>Prepares those among the bricks that are stickers.</summary>
    public void SetupStickers(IEnumerable<SceneBrick> bricks)
    {
        foreach (var brick in bricks)
            if (brick.IsStickerBrick && !stickers.ContainsKey(brick) && brick.Object.AllBelow<MeshView>(Inactive.Include).FindLast(static view => view.Name == "Shell") is { Mesh: not null } shell)
                stickers.Add(brick, new(shell));
    }

    /// <summary>Lifts the stickers among the bricks and lays them down, or lets them all lie at once.</summary>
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
            }).AppendInterval(delayDuration * DelayShare).Append(Tween.Over(LayingTime, part => sticker.Show(Lifted * (1 - part))).With(Ease.Linear));
        }
        if (sequence.LoopLength > 0) StickerAnimations.Run(sequence);
    }

    /// <param name="skipToEnd">Shows the present one as it will lie.</param>
    public void PauseStickerAnimations(bool skipToEnd)
    {
        StickerAnimations.Pause();
        if (skipToEnd && StickerAnimations.IsRunning)
            foreach (var sticker in stickers.Values) sticker.Show(0);
    }

    public void ResumeStickerAnimations() => StickerAnimations.Resume();

    private void ForgetStickers()
    {
        StickerAnimations.Finish();
        foreach (var sticker in stickers.Values) sticker.Dispose();
        stickers.Clear();
    }
}
