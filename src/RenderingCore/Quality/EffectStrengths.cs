using RenderingCore.Settings;

namespace RenderingCore.Quality;

/// <summary>
/// The strengths of shadows and similar effects for the step's camera. Coarser tiers leave some of them out, but the change of tier must
/// not be noticeable: in a moving picture the effects fade out quickly, and they return with the averaged pictures of the still view.
/// </summary>
internal sealed class EffectStrengths
{
    public const float FadeTime = 0.2f;

    // Indexed by the coarsest tier that has the effect.
    private readonly float[] moving = [1, 1, 1, 1];
    private float gathered;

    /// <summary>
    /// Whether effects are still fading, so that more is drawn than the tier allows. The time of such a picture must not be used to judge
    /// the tier.
    /// </summary>
    public bool AreFading { get; private set; }

    /// <param name="sample">The index of the averaged picture of a still view; null while the view moves.</param>
    public float Of(SrpGraphicsTier lowestTier, int? sample) =>
        sample is { } number
            ? Towards(moving[(int)lowestTier], (2 * number + 1f) / PipelineSettings.PicturesOfStillView)
            : moving[(int)lowestTier];

    /// <summary>Updates the strengths for the next moving picture.</summary>
    /// <param name="time">The seconds for which the effects fade.</param>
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

    /// <summary>
    /// Updates the strengths for the next picture of a still view. In the mean of all pictures every effect has its full strength.
    /// </summary>
    public void Rest(int sample) => gathered = (sample + 1f) / PipelineSettings.PicturesOfStillView;

    private static float Towards(float strength, float share) => strength + (1 - strength) * share;
}
