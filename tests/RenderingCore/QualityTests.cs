using Engine;
using Engine.Devices;
using RenderingCore.Quality;
using RenderingCore.Settings;
using static RenderingCore.Quality.QualityManager;

namespace RenderingCore.Tests;

public sealed class QualityTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Fact]
    public void A_tier_changes_only_after_a_whole_window_of_frames_and_never_beyond_its_limits()
    {
        var quality = new QualityManager();
        AutoQualityEnabled = true;
        Assert.Equal(SrpGraphicsTier.High, GraphicsTier);

        Play(1 / 17f, 199);
        Assert.False(quality.Update());
        Play(1 / 17f, 1);
        Assert.True(quality.Update());
        Assert.Equal(SrpGraphicsTier.Medium, GraphicsTier);
        Play(1 / 25f, 200);
        Assert.False(quality.Update());

        // Slow frames lower the tier, even when kept pictures are shown quickly in between.
        Play(1 / 17f, 200);
        Play(1 / 60f, 500, isGenerated: false);
        Assert.True(quality.Update());
        Play(1 / 17f, 200);
        quality.Update();
        Assert.Equal(SrpGraphicsTier.Low, GraphicsTier);

        for (var i = 0; i < 5; i++)
        {
            Play(1 / 60f, 200);
            quality.Update();
        }
        Assert.Equal(SrpGraphicsTier.High, GraphicsTier);

        void Play(float time, int frames, bool isGenerated = true)
        {
            for (var i = 0; i < frames; i++) quality.MonitorFrameTime(time, isGenerated);
        }
    }

    [Fact]
    public void A_slow_model_becomes_coarser_while_it_moves_and_finer_only_between_two_moves()
    {
        var pace = new MotionPace();
        Move(1 / 20f, 1);
        Assert.Equal(SrpGraphicsTier.Ultra, pace.Tier); // a single slow frame does not change the tier
        Move(1 / 60f, 5);
        Move(1 / 20f, 9);
        Assert.Equal(SrpGraphicsTier.Medium, pace.Tier);
        Move(1 / 60f, 500);
        Assert.Equal(SrpGraphicsTier.Medium, pace.Tier);
        for (var motion = 0; motion < 4; motion++)
        {
            pace.Rest();
            Move(1 / 40f, 20);
        }
        Assert.Equal(SrpGraphicsTier.High, pace.Tier);
        Move(1 / 5f, 8);
        Assert.Equal((SrpGraphicsTier.Low, 0.7f), (pace.Tier, pace.Scale));

        void Move(float time, int pictures)
        {
            for (var i = 0; i < pictures; i++) pace.Watch(time);
        }
    }

    [Fact]
    public void Shadows_fade_when_the_tier_changes()
    {
        var (effects, seen) = (new EffectStrengths(), 1f);
        Move(SrpGraphicsTier.High, 3);
        Move(SrpGraphicsTier.Medium, 2); // the model becomes too slow in the middle of a movement
        Assert.True(effects.AreFading);
        Rest(5);
        Move(SrpGraphicsTier.Low, 20);
        Assert.Equal((0, false), (seen, effects.AreFading));
        Rest(PipelineSettings.PicturesOfStillView);
        Assert.Equal(1, seen, 0.001f);
        Move(SrpGraphicsTier.Medium, 20);
        Assert.Equal((0, 1), (seen, effects.Of(SrpGraphicsTier.Medium, null)));
        Move(SrpGraphicsTier.Ultra, 20);
        Assert.Equal(1, seen);

        void Move(SrpGraphicsTier tier, int pictures)
        {
            for (var i = 0; i < pictures; i++)
            {
                effects.Move(tier, 1 / 30f);
                See(effects.Of(SrpGraphicsTier.High, null));
            }
        }

        void Rest(int pictures)
        {
            var sum = 0f;
            for (var i = 0; i < pictures; i++)
            {
                effects.Rest(i);
                See((sum += effects.Of(SrpGraphicsTier.High, i)) / (i + 1));
            }
        }

        void See(float strength)
        {
            Assert.InRange(MathF.Abs(strength - seen), 0, 0.2f);
            seen = strength;
        }
    }

    [Theory]
    [InlineData(0, 1500, SrpGraphicsTier.Medium)]
    [InlineData(375000, 0, SrpGraphicsTier.Medium)]
    [InlineData(374999, 0, SrpGraphicsTier.High)]
    public void A_large_set_lowers_the_best_tier(ulong vertices, ulong materials, SrpGraphicsTier best)
    {
        SetSkuParameters(vertices, materials);
        Assert.Equal((best, SrpGraphicsTier.Ultra), (MaxGraphicsTier, GraphicsTier));
    }

    [Theory]
    [InlineData("Adreno (TM) 506", SrpGraphicsTier.Low)]
    [InlineData("PowerVR Rogue GE8320", SrpGraphicsTier.Low)]
    [InlineData("Adreno (TM) 650", SrpGraphicsTier.High)]
    public void Weak_chips_are_known_by_name(string name, SrpGraphicsTier tier) => Assert.Equal(tier, EvaluateAndroidDeviceMaxTier(name));

    [Fact]
    public void Sizes_follow_the_tier_and_an_overridden_screen_size()
    {
        Device.Choose(DeviceModel.Tablet, density: 3); // 2400 pixels high
        Assert.Equal((0.45f, 0.75f, 0.5f),
            (GetResolutionFactorForTier(SrpGraphicsTier.High), GetResolutionFactorForTier(SrpGraphicsTier.Medium),
                GetResolutionFactorForTier(SrpGraphicsTier.Low)));
        SetScreenSizeOverride(801, 601);
        GraphicsTier = SrpGraphicsTier.Low;
        Assert.Equal(((801, 601), (400, 300)), (GetBaseScreenSize(), GetScreenSize()));
    }
}
