namespace RenderingCore.Quality;

/// <summary>
/// Keeps a moving model at thirty frames per second, so that it follows the finger. After a few slow frames it is drawn at a coarser tier.
/// Finer tiers are tried only when the next movement begins, so that the look does not change during one.
/// </summary>
internal sealed class MotionPace
{
    private const int Few = 4, MostPatience = 64;
    private const float SlowPicture = 1 / 28f, FewPixels = 0.7f;

    private int slowPictures, quickPictures, quickMotions, patience = 4;

    /// <summary>The finest tier that is fast enough.</summary>
    public SrpGraphicsTier Tier { get; private set; }

    /// <summary>The scale of the resolution along each side; below 1 if even the coarsest tier is too slow.</summary>
    public float Scale { get; private set; } = 1;

    /// <param name="deltaTime">The seconds between the previous moving picture and this one.</param>
    public void Watch(float deltaTime)
    {
        if (deltaTime <= SlowPicture)
        {
            (slowPictures, quickPictures) = (0, quickPictures + 1);
            return;
        }
        quickPictures = quickMotions = 0;
        if (++slowPictures < Few) return;
        slowPictures = 0;
        if (Tier == SrpGraphicsTier.Low)
        {
            Scale = FewPixels;
            return;
        }
        // The frame was so slow that the next tier would be too slow as well.
        Tier = deltaTime > 2 * SlowPicture ? SrpGraphicsTier.Low : Tier + 1;
    }

    /// <summary>Called when the model has stopped moving.</summary>
    public void Rest()
    {
        var isQuick = quickPictures >= Few;
        slowPictures = quickPictures = 0;
        if (!isQuick || Tier == SrpGraphicsTier.Ultra) return;
        if (++quickMotions < patience) return;
        if (Scale < 1) Scale = 1;
        else Tier--;
        // After each failure, finer tiers are tried less often.
        (quickMotions, patience) = (0, Math.Min(patience * 2, MostPatience));
    }
}
