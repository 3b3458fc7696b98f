using System.Numerics;
using App.Atlases;
using App.Sets;
using App.UI.Tweeners;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Scanning;

/// <summary>Repeats an animation in which a figure scans the tag, and the set leaves its box.</summary>
public sealed class SkuUnlockBubble : Component
{
    private const int TotalSpritesCount = 3;
    private const float UnboxDuration = 0.5f, FadeDuration = 0.5f;

    private AtlasManagementSystem atlas = null!;
    private ContentIndex contents = null!;
    private Sequence? animationSequence;
    private int receivedSpritesCount, request;

    /// <summary>Raised when the scanning figure should appear, and when it should disappear.</summary>
    public event Action? OnCharacterTweenInAnimationDone, OnUnboxAnimationDone;

    [field: Designed] public Picture UnlockCharacter { get; set; } = null!;
    [field: Designed] public Picture Box { get; set; } = null!;
    [field: Designed] public Picture UnboxedSet { get; set; } = null!;
    [field: Designed] public PivotTweener PivotTweener { get; set; } = null!;
    [field: Designed] public float SecondsBeforeSetTweenIn { get; set; } = 1.2f;
    [field: Designed] public float SecondsBeforeFigureAnimation { get; set; } = 2;
    [field: Designed] public float TotalSecondsBeforeUnboxing { get; set; } = 2.4f;
    [field: Designed] public float SecondsBeforeCharacterTweenIn { get; set; } = 2;

    private bool IsRunning => animationSequence is { IsActive: true, IsPlaying: true };

    public void InjectDependencies(AtlasManagementSystem atlas, ContentIndex contents)
    {
        this.atlas = atlas;
        this.contents = contents;
    }

    /// <param name="sku">The set's content identifier. For a collectible, the pictures of its bundle are shown.</param>
    public void SetImages(string sku, bool isStarterCourse, int waveNumber)
    {
        if (IsRunning) return;
        var name = sku.RemoveCollectibleSuffix();
        receivedSpritesCount = 0;
        var own = ++request;
        atlas.GetFieldSprite(name, isStarterCourse, waveNumber, sprite => Take(UnboxedSet, sprite));
        atlas.GetBoxSprite(name, isStarterCourse, waveNumber, sprite => Take(Box, sprite));
        atlas.GetTrainingSprite(contents.FindLast(sku)?.GetUnlockingExerciseData()?.IconAddress ?? "",
            sprite => Take(UnlockCharacter, sprite));

        void Take(Picture picture, Sprite sprite)
        {
            if (own != request || !this.Exists()) return; // another set has been requested since
            picture.Sprite = sprite;
            if (++receivedSpritesCount == TotalSpritesCount && Object.ActiveInScene) Animate();
        }
    }

    public void Animate()
    {
        animationSequence?.Kill();
        animationSequence = CreateAnimationSequence();
        animationSequence.Play();
    }

    public void AnimationStop()
    {
        animationSequence?.Kill();
        animationSequence = null;
        request++;
        ResetImages();
    }

    protected override void Created() => ResetImages();
    protected override void Disabled() => AnimationStop();

    private Sequence CreateAnimationSequence()
    {
        var sequence = new Sequence();
        sequence.AppendCall(ResetImages).AppendInterval(SecondsBeforeSetTweenIn)
            .InsertCall(SecondsBeforeFigureAnimation, () => OnCharacterTweenInAnimationDone?.Invoke())
            .AppendCall(() => PivotTweener.TweenIn())
            .AppendInterval(TotalSecondsBeforeUnboxing)
            .AppendCall(() => ShowBox(false))
            .Append(ScaleSet(0, 1, UnboxDuration).With(Ease.OutBack))
            .AppendInterval(SecondsBeforeCharacterTweenIn)
            .AppendCall(() =>
            {
                OnUnboxAnimationDone?.Invoke();
                PivotTweener.TweenOut(setInactiveWhenOut: false);
            })
            .Append(ScaleSet(1, 0, FadeDuration)
                .WhenUpdated(() => UnboxedSet.Tint = UnboxedSet.Tint.WithOpacity(UnboxedSet.Rect.LocalScale.X)))
            .AppendInterval(PivotTweener.OutDuration);
        sequence.Loop(-1).On(this).Paused();
        return sequence;
    }

    private Tween ScaleSet(float from, float to, float seconds) =>
        Tween.To(() => from, value => UnboxedSet.Rect.LocalScale = new Vector3(value), to, seconds);

    private void ResetImages()
    {
        UnboxedSet.Rect.LocalScale = Vector3.One;
        UnboxedSet.Tint = UnboxedSet.Tint.WithOpacity(1);
        PivotTweener.SetOutPosition();
        ShowBox(true);
    }

    private void ShowBox(bool show) => (Box.Object.Active, UnboxedSet.Object.Active) = (show, !show);
}
