namespace RenderingCore.Quality;

/// <summary>
/// Keeps a moving model at thirty pictures a second, so that it follows the finger. After a few slow pictures it is drawn
/// more coarsely. Finer ones are tried only when it begins to move anew: nothing changes its look under the finger.
/// </summary>
internal sealed class MotionPace
{
    private const int Few = 4, MostPatience = 64;
    private const float SlowPicture = 1 / 28f, FewPixels = 0.7f;

    private int slowPictures, quickPictures, quickMotions, patience = 4;

    /// <summary>The finest that is quick enough.</summary>
    public SrpGraphicsTier Tier { get; private set; }

    /// <summary>The share of the pixels along each side, where even the coarsest tier is too slow.</summary>
    public float Scale { get; private set; } = 1;

    /// <param name="deltaTime">Seconds from the moving picture before to this one.</param>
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
        // Far too slow: the next tier would be so too.
        Tier = deltaTime > 2 * SlowPicture ? SrpGraphicsTier.Low : Tier + 1;
    }

    /// <summary>The model has come to rest.</summary>
    public void Rest()
    {
        var isQuick = quickPictures >= Few;
        slowPictures = quickPictures = 0;
        if (!isQuick || Tier == SrpGraphicsTier.Ultra) return;
        if (++quickMotions < patience) return;
        if (Scale < 1) Scale = 1;
        else Tier--;
        // What fails again is tried less and less often.
        (quickMotions, patience) = (0, Math.Min(patience * 2, MostPatience));
    }
}
