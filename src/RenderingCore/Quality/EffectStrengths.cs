namespace RenderingCore.Quality;

/// <summary>
/// How strongly the step's camera draws shadows and the like. Coarser tiers go without some of them, but nobody is to see
/// the tier change: in a moving picture they fade within a moment, and they come back with the pictures of the still view.
/// </summary>
internal sealed class EffectStrengths
{
    public const float FadeTime = 0.2f;

    // By the coarsest tier that has the effect.
    private readonly float[] moving = [1, 1, 1, 1];
    private float gathered;

    /// <summary>More is drawn than the tier allows, so that this picture says nothing about its speed.</summary>
    public bool AreFading { get; private set; }

    /// <param name="sample">Which of the pictures of a still view is drawn; none while it moves.</param>
    public float Of(SrpGraphicsTier lowestTier, int? sample) =>
        sample is { } number ? Towards(moving[(int)lowestTier], (2 * number + 1f) / ZekoRenderPipeline.PicturesOfStillView) : moving[(int)lowestTier];

    /// <summary>A moving picture comes next.</summary>
    /// <param name="time">Seconds by which to fade.</param>
    public void Move(SrpGraphicsTier tier, float time)
    {
        AreFading = false;
        var step = time / FadeTime;
        for (var i = 0; i < moving.Length; i++)
        {
            var wanted = (int)tier <= i ? 1 : 0;
            moving[i] = Towards(moving[i], gathered);
            moving[i] = wanted > moving[i] ? MathF.Min(moving[i] + step, 1) : MathF.Max(moving[i] - step, wanted);
            AreFading |= moving[i] != wanted;
        }
        gathered = 0;
    }

    /// <summary>A picture of a still view comes next. In the mean of all of them every effect has its full strength.</summary>
    public void Rest(int sample) => gathered = (sample + 1f) / ZekoRenderPipeline.PicturesOfStillView;

    private static float Towards(float strength, float share) => strength + (1 - strength) * share;
}
