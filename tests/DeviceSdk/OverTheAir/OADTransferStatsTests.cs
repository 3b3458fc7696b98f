using DeviceSdk.OverTheAir;
using Engine.Time;
using Foundation.Logging;

namespace DeviceSdk.Tests.OverTheAir;

public sealed class OADTransferStatsTests : DeviceTestBase
{
    private readonly OADTransferStats stats = new();

    private void Send(int blocks, uint from = 0)
    {
        for (var i = 0u; i < blocks; i++)
        {
            stats.SentBlock(from + i, 240);
            HandClock.Advance(HandClock.FrameTime);
        }
    }

    [Fact]
    public void Rates_are_those_of_the_last_blocks()
    {
        var (bytes, repeats) = (new List<float>(), new List<float>());
        stats.OnBytePerMsRateUpdated += bytes.Add;
        stats.OnResendsPerBlockSent += repeats.Add;
        stats.SentBlock(0, 240); // no session has begun yet
        stats.StartSession(240, 100_000, byteRateWindowSize: 10, repeatRateWindowSize: 100, OADTransferStats.StatsMode.WindowCaptureOnly);
        Send(9);
        Assert.Empty(bytes);
        Send(1, from: 9);
        Assert.Equal(16, Assert.Single(bytes), 0.2f); // ten blocks in nine frames

        Send(40, from: 10);
        for (var i = 0u; i < 5; i++) stats.RepeatRequest(49 + i, 240);
        stats.SentBlock(50, 240);
        Assert.Equal([0, 5 / 51f], repeats);
        Assert.Equal(5 / 51f, stats.OverallRepeatRatePerBlockSent());
        Send(102, from: 51);
        stats.RepeatRequest(153, 240); // repeat requests for the first 53 blocks are too old to count
        Assert.Equal(1 / 100f, stats.CurrentResendRatePerBlockSent());
        Assert.Equal("StatsMode was not fullcapture - no data\n", stats.ByteRateTableCSV());
        Assert.StartsWith("BlockSizeBytes: 240 AssetSizeBytes: 100000 BytesSent: 36720 Bytes Per Ms: ", stats.ToString("Summary"));
    }

    [Fact]
    public void A_full_capture_ends_with_its_tables_in_the_log()
    {
        using var log = new HeardLog(LogLevel.DEBUG);
        var before = LogManager.RootLevel;
        LogManager.RootLevel = LogLevel.OFF;
        try
        {
            stats.StartSession(240, 1000, 2, 2, OADTransferStats.StatsMode.FullCapture);
            Send(4);
            stats.RepeatRequest(3, 240);
            Assert.Equal("0,240,0\n1,240,16\n2,240,33\n3,240,50\n", stats.ByteRateTableCSV());
            Assert.Empty(log.Texts);
            stats.EndSession();
            Assert.Equal(LogLevel.OFF, LogManager.RootLevel);
        }
        finally { LogManager.RootLevel = before; }
        Assert.Equal(4, log.Texts.Count);
        Assert.Equal(
            "\n---- START BLOCK REPEAT RATE TABLE CSV ----\nblockNumber,elapsedTimeMs\n3,66\n---- END BLOCK REPEAT RATE TABLE CSV ----\n",
            log.Texts[0]);
        Assert.StartsWith("***OAD Transfer Stats Summary*** \nBlockSizeBytes: 240", log.Texts[3]);
    }
}
