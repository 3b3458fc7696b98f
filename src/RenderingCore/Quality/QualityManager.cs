using Engine;
using Engine.Devices;
using ModelToolkit.Utilities;

namespace RenderingCore.Quality;

/// <summary>The level of detail; lower values are finer.</summary>
public enum SrpGraphicsTier { Ultra, High, Medium, Low }

/// <summary>
/// Chooses the level of detail: first by the device's properties, then by the measured frame times. It also provides the size of the
/// screen.
/// </summary>
public sealed class QualityManager
{
    /// <summary>The changes of the tier; lower values are more urgent.</summary>
    public enum GraphicsTierOperation { Decrease, Maintain, Increase }

    private const float MemoryShare = 0.33f, TooManyThings = 5;

    private static (int Width, int Height)? screenSizeOverride;
    private static ulong totalMaterialCount, totalVertexCount;

    private readonly FrameRate generated = new(200, 18), reused = new(500, 15);
    private GraphicsTierOperation pending = GraphicsTierOperation.Maintain;

    static QualityManager() => StaticState.Cleared += static () =>
    {
        AutoQualityEnabled = false;
        ForceUltraInEditor = false;
        GraphicsTier = SrpGraphicsTier.Ultra;
        MaxGraphicsTier = SrpGraphicsTier.Ultra;
        MovingTier = SrpGraphicsTier.Ultra;
        (screenSizeOverride, totalMaterialCount, totalVertexCount) = (null, 0, 0);
    };

    public QualityManager() => GraphicsTier = MaxGraphicsTier = EvaluateDeviceMaxGraphicsTier();

    /// <summary>Whether measured frame times may change the tier.</summary>
    public static bool AutoQualityEnabled { get; set; }
    public static bool ForceUltraInEditor { get; set; }
    public static SrpGraphicsTier GraphicsTier { get; set; }
    public static SrpGraphicsTier MaxGraphicsTier { get; set; }

    /// <summary>The tier of the step's model while it moves; never finer than <see cref="GraphicsTier"/>.</summary>
    public static SrpGraphicsTier MovingTier { get; internal set; }

    public static (int Width, int Height) StaticScreenSize => ((int)Device.Pixels.X, (int)Device.Pixels.Y);

    /// <summary>Returns the size of the whole screen in pixels, or the size that a test or tool has set instead.</summary>
    public static (int Width, int Height) GetBaseScreenSize() => screenSizeOverride ?? StaticScreenSize;
    public static void SetScreenSizeOverride(int width, int height) => screenSizeOverride = (width, height);

    /// <summary>Returns the size in pixels at which the present tier draws the screen.</summary>
    public static (int Width, int Height) GetScreenSize()
    {
        var (factor, (width, height)) = (GetResolutionFactorForTier(GraphicsTier), GetBaseScreenSize());
        return (Round(factor * width), Round(factor * height));
    }

    public static float GetResolutionFactorForTier(SrpGraphicsTier tier) => tier switch
    {
        SrpGraphicsTier.High => GetScaledResolution(1080),
        SrpGraphicsTier.Medium => MathF.Max(GetScaledResolution(720), 0.75f),
        SrpGraphicsTier.Low => MathF.Max(GetScaledResolution(720), 0.5f),
        _ => 1,
    };

    public static float GetScaledResolution(int targetScreenHeight) => (float)targetScreenHeight / StaticScreenSize.Height;

    /// <summary>Sets the complexity of the set that is shown. A new limit applies when the tier next rises.</summary>
    public static void SetSkuParameters(ulong totalVertexCount, ulong totalMaterialCount)
    {
        (QualityManager.totalVertexCount, QualityManager.totalMaterialCount) = (totalVertexCount, totalMaterialCount);
        MaxGraphicsTier = EvaluateDeviceMaxGraphicsTier();
    }

    public static SrpGraphicsTier EvaluateDeviceMaxGraphicsTier() => DeviceUtils.IsLowTierDevice() ? SrpGraphicsTier.Low
        : EvaluateSkuTier((SrpGraphicsTier)Math.Max((int)EvaluateAndroidDeviceMaxTier(Device.GraphicsName),
            (int)EvaluateDeviceMemoryMaxTier(Device.MemoryMegabytes)));

    public static SrpGraphicsTier EvaluateAndroidDeviceMaxTier(string graphicsName)
    {
        return Is("powervr", "8320") || Is("adreno", "506") ? SrpGraphicsTier.Low : SrpGraphicsTier.High;

        bool Is(string maker, string model) =>
            graphicsName.Contains(maker, StringComparison.OrdinalIgnoreCase)
                && graphicsName.Contains(model, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>Returns the finest tier whose render targets take up less than a third of the memory.</summary>
    public static SrpGraphicsTier EvaluateDeviceMemoryMaxTier(int megabytes)
    {
        var tier = megabytes >= 3500 ? SrpGraphicsTier.Ultra : SrpGraphicsTier.High;
        while (tier != SrpGraphicsTier.Low && GetWorstCaseRTUsageMB(tier) >= MemoryShare * megabytes) tier++;
        return tier;
    }

    public static float GetWorstCaseRTUsageMB(SrpGraphicsTier tier)
    {
        var (factor, (width, height)) = (GetResolutionFactorForTier(tier), StaticScreenSize);
        var pixels = (float)Round(factor * width) * Round(factor * height);
        return ((tier == SrpGraphicsTier.Low ? 12 : 16) * pixels + 12 * 4 * pixels) * 1.5f / 1024 / 1024;
    }

    public static SrpGraphicsTier EvaluateSkuTier(SrpGraphicsTier currentTier)
    {
        var score = totalMaterialCount / 100f * (1 / 3f) + totalVertexCount / 50000f * (2 / 3f);
        return score >= TooManyThings && currentTier < SrpGraphicsTier.Low ? currentTier + 1 : currentTier;
    }

    /// <summary>Changes the tier if necessary; returns true if all cameras must draw again.</summary>
    public bool Update()
    {
        if (pending == GraphicsTierOperation.Maintain) return false;
        if (AutoQualityEnabled)
            GraphicsTier = pending == GraphicsTierOperation.Increase
                ? (SrpGraphicsTier)Math.Max((int)GraphicsTier - 1, (int)MaxGraphicsTier)
                : (SrpGraphicsTier)Math.Min((int)GraphicsTier + 1, (int)SrpGraphicsTier.Low);
        pending = GraphicsTierOperation.Maintain;
        return true;
    }

    /// <param name="deltaTime">The seconds between the starts of two frames.</param>
    /// <param name="isGenerateFrame">Whether a new picture was drawn; false if the kept one was shown again.</param>
    public void MonitorFrameTime(float deltaTime, bool isGenerateFrame)
    {
        if ((isGenerateFrame ? generated : reused).Judge(deltaTime) is { } found && pending != GraphicsTierOperation.Decrease)
            pending = found;
    }

    public void SetPerformanceWarningResult(GraphicsTierOperation result) =>
        pending = (GraphicsTierOperation)Math.Min((int)pending, (int)result);

    public void EvaluateMemoryPerformanceWarning()
    {
        if (pending == GraphicsTierOperation.Increase) pending = GraphicsTierOperation.Maintain;
    }

    private static int Round(float value) => (int)Math.Round((double)value);

    /// <summary>
    /// Judges the mean of <paramref name="window"/> frames at a time: below the required rate is too slow, above twice the rate there is
    /// time to spare.
    /// </summary>
    private sealed class FrameRate(int window, float lowest)
    {
        private float time;
        private int count;

        public GraphicsTierOperation? Judge(float deltaTime)
        {
            time += deltaTime;
            if (++count < window) return null;
            var rate = count / time;
            (time, count) = (0, 0);
            return rate < lowest ? GraphicsTierOperation.Decrease
                : rate > lowest * 2 ? GraphicsTierOperation.Increase
                : GraphicsTierOperation.Maintain;
        }
    }
}
