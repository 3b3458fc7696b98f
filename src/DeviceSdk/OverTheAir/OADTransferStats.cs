using System.Text;
using Engine.Time;
using Foundation.Logging;

namespace DeviceSdk.OverTheAir;

/// <summary>
/// Measures how fast an image goes over the air and how often blocks are asked for again. For information only: nothing
/// depends on it.
/// </summary>
public sealed class OADTransferStats
{
    private const string NoData = "StatsMode was not fullcapture - no data\n";
    private const string ByteRateTableHeader = "blockNumber,sizeBytes,elapsedTimeMs\n";
    private const string RepeatRateTableHeader = "blockNumber,elapsedTimeMs\n";
    private const string WindowSendRateTableHeader = "bytesPerMs,elapsedTimeMs\n";
    private const string WindowResendRateTableHeader = "resendRatePerBlockSent,elapsedTimeMs\n";
    private const float NewsWorthy = 0.1f;

    private static readonly ILog log = LogManager.GetLogger<OADTransferStats>();

    private readonly Queue<BlockSentEntry> blockSentWindowEntries = [];
    private readonly Queue<BlockSentEntry> repeatRequestBlockWindowEntries = [];

    // Only kept in full capture.
    private readonly List<BlockSentEntry> blockSentEntries = [];
    private readonly List<RepeatRequestEntry> repeatRequestBlockEntries = [];
    private readonly List<WindowSendRateEntry> windowSendRateEntries = [];
    private readonly List<WindowResendRateEntry> windowResendRateEntries = [];

    private Watch? watch;
    private StatsMode currentStatsMode = StatsMode.WindowCaptureOnly;
    private uint dataSizeBytes, dataSentBytes, dataResentBytes, dataBlockSize, blocksSentCount, repeatCount, byteRateWindowSize,
        repeatRateWindowSize;
    private long lastRepeatEntryTimestampMs, lastEntryTimeStampMs;
    private float lastCurrentTransferRateBytePerMs, lastResendRatePerBlockSent;

    public enum StatsMode
    {
        /// <summary>Keeps every block and writes tables into the log at the end.</summary>
        FullCapture = 0,
        WindowCaptureOnly = 1,
    }

    /// <summary>Raised when the rate has changed by more than a tenth.</summary>
    public event Action<float>? OnBytePerMsRateUpdated;
    public event Action<float>? OnResendsPerBlockSent;

    private bool IsFullCapture => currentStatsMode == StatsMode.FullCapture;

    public void StartSession(uint currentBlockSize, uint dataSizeBytes, uint byteRateWindowSize, uint repeatRateWindowSize,
        StatsMode statsMode)
    {
        Reset();
        currentStatsMode = statsMode;
        this.byteRateWindowSize = Math.Max(byteRateWindowSize, 2);
        this.repeatRateWindowSize = repeatRateWindowSize < 2 ? 5 : repeatRateWindowSize;
        (this.dataSizeBytes, dataBlockSize) = (dataSizeBytes, currentBlockSize);
    }

    public void SentBlock(uint blockNumber, uint blockSizeBytes)
    {
        if (watch is null) return;
        watch.Start();
        var now = watch.ElapsedMs;
        blockSentWindowEntries.Enqueue(new(blockSentWindowEntries.Count == 0 ? 0 : now - lastEntryTimeStampMs, blockSizeBytes,
            blockNumber));
        if (blockSentWindowEntries.Count > byteRateWindowSize) blockSentWindowEntries.Dequeue();
        if (IsFullCapture) blockSentEntries.Add(new(blocksSentCount == 0 ? 0 : now, blockSizeBytes, blockNumber));
        lastEntryTimeStampMs = now;
        dataSentBytes += blockSizeBytes;
        blocksSentCount++;
        if (blocksSentCount % byteRateWindowSize == 0) CurrentTransferRateBytePerMs();
        CurrentResendRatePerBlockSent();
    }

    public void RepeatRequest(uint blockNumber, uint blockSizeBytes)
    {
        if (watch is null) return;
        var now = watch.ElapsedMs;
        if (IsFullCapture) repeatRequestBlockEntries.Add(new(now, blockNumber));
        var sinceLast = blockSentWindowEntries.Count == 0 ? 0 : now - lastRepeatEntryTimestampMs;
        repeatRequestBlockWindowEntries.Enqueue(new(sinceLast, blockSizeBytes, blockNumber));
        if (blocksSentCount >= repeatRateWindowSize)
            while (repeatRequestBlockWindowEntries.TryPeek(out var oldest) && oldest.blockNumber <= blocksSentCount - repeatRateWindowSize)
                repeatRequestBlockWindowEntries.Dequeue();
        lastRepeatEntryTimestampMs = now;
        dataResentBytes += blockSizeBytes;
        repeatCount++;
        log.Debug($"*DRAT* bn={blockNumber} bs={blocksSentCount} rpWinCnt={repeatRequestBlockWindowEntries.Count} entryDt={sinceLast:F0}");
    }

    /// <summary>The numbers can be read until the next session begins.</summary>
    public void EndSession()
    {
        if (watch is null) return;
        watch.Stop();
        if (!IsFullCapture) return;
        var before = LogManager.RootLevel;
        LogManager.RootLevel = LogLevel.DEBUG;
        LogRepeatRateTableCSV(true);
        LogWindowSendRateCSV(true);
        LogWindowResendRateCSV(true);
        log.Debug($"***OAD Transfer Stats Summary*** \n{ToString("summary")}");
        LogManager.RootLevel = before;
    }

    /// <summary>Over the last blocks.</summary>
    public float CurrentTransferRateBytePerMs()
    {
        long bytes = 0, milliseconds = 0;
        foreach (var entry in blockSentWindowEntries)
        {
            bytes = bytes + entry.blockSizeBytes;
            milliseconds = milliseconds + entry.elapsedMs;
        }
        if (blockSentWindowEntries.Count < 2 || milliseconds == 0) return 0;
        var rate = (float)bytes / milliseconds;
        if (IsNews(rate, lastCurrentTransferRateBytePerMs)) OnBytePerMsRateUpdated?.Invoke(rate);
        if (IsFullCapture) windowSendRateEntries.Add(new(watch!.ElapsedMs, rate));
        return lastCurrentTransferRateBytePerMs = rate;
    }

    /// <summary>Repeated requests for each block sent, over the last blocks.</summary>
    public float CurrentResendRatePerBlockSent()
    {
        if (blocksSentCount == 0) return 0;
        var rate = (float)repeatRequestBlockWindowEntries.Count / Math.Min(blocksSentCount, repeatRateWindowSize);
        if (IsNews(rate, lastResendRatePerBlockSent)) OnResendsPerBlockSent?.Invoke(rate);
        if (IsFullCapture && blocksSentCount % repeatRateWindowSize == 0) windowResendRateEntries.Add(new(watch!.ElapsedMs, rate));
        return lastResendRatePerBlockSent = rate;
    }

    public float OverallTransferRateBytePerMs() =>
        blocksSentCount > 0 && blockSentWindowEntries.TryPeek(out var oldest) && oldest.elapsedMs > 0
            ? ((float)dataSentBytes - dataResentBytes) / oldest.elapsedMs
            : 0;

    public float OverallRepeatRatePerBlockSent() => blocksSentCount == 0 ? 0 : (float)repeatCount / blocksSentCount;

    public override string ToString() => ToString("");

    /// <param name="formatString">"summary", "all", "byteratetable" or "repeatratetable".</param>
    public string ToString(string formatString) => formatString.ToLowerInvariant() switch
    {
        "summary" => $"BlockSizeBytes: {dataBlockSize} AssetSizeBytes: {dataSizeBytes} BytesSent: {dataSentBytes} " +
            $"Bytes Per Ms: {OverallTransferRateBytePerMs()} Repeats {repeatCount}\n " +
            $"repeat per block sent: {OverallRepeatRatePerBlockSent()}\n",
        "all" => $"**ByteRateTableCSV**\n{ByteRateTableCSV()}\n**RepeatRateTableCSV**\n{RepeatRateTableCSV()}",
        "byteratetable" => ByteRateTableCSV(),
        "repeatratetable" => RepeatRateTableCSV(),
        _ => base.ToString()!,
    };

    public string ByteRateTableCSV() => Table(blockSentEntries, entry => $"{entry.blockNumber},{entry.blockSizeBytes},{entry.elapsedMs}\n");
    public string RepeatRateTableCSV() => Table(repeatRequestBlockEntries, entry => $"{entry.blockNumber},{entry.elapsedMs}\n");
    public string WindowSendRateTableCSV() => Table(windowSendRateEntries, entry => $"{entry.bytesPerMs},{entry.timeMs}\n");
    public string WindowResendRateTableCSV() => Table(windowResendRateEntries, entry => $"{entry.resendRatePerBlockSent},{entry.timeMs}\n");

    public void LogByteRateTableCSV(bool includeHeader) =>
        LogTable("BYTE RATE", includeHeader ? ByteRateTableHeader : "", ByteRateTableCSV());
    public void LogRepeatRateTableCSV(bool includeHeader) =>
        LogTable("BLOCK REPEAT RATE", includeHeader ? RepeatRateTableHeader : "", RepeatRateTableCSV());
    public void LogWindowSendRateCSV(bool includeHeader) =>
        LogTable("WINDOW SEND RATE", includeHeader ? WindowSendRateTableHeader : "", WindowSendRateTableCSV());
    public void LogWindowResendRateCSV(bool includeHeader) =>
        LogTable("WINDOW RESEND RATE", includeHeader ? WindowResendRateTableHeader : "", WindowResendRateTableCSV());

    private void Reset()
    {
        blockSentWindowEntries.Clear();
        repeatRequestBlockWindowEntries.Clear();
        blockSentEntries.Clear();
        repeatRequestBlockEntries.Clear();
        windowSendRateEntries.Clear();
        windowResendRateEntries.Clear();
        dataSentBytes = 0;
        dataResentBytes = 0;
        blocksSentCount = 0;
        repeatCount = 0;
        (lastRepeatEntryTimestampMs, lastEntryTimeStampMs) = (0, 0);
        (lastCurrentTransferRateBytePerMs, lastResendRatePerBlockSent) = (0, -1);
        watch = new Watch();
    }

    private static bool IsNews(float rate, float last) => Math.Abs(rate - last) > Math.Abs(last) * NewsWorthy;

    private string Table<T>(List<T> entries, Func<T, string> line)
    {
        if (!IsFullCapture) return NoData;
        var table = new StringBuilder();
        foreach (var entry in entries) table.Append(line(entry));
        return table.ToString();
    }

    private static void LogTable(string name, string header, string lines) =>
        log.LogMessage($"\n---- START {name} TABLE CSV ----\n{header}{lines}---- END {name} TABLE CSV ----\n", LogLevel.DEBUG,
            messageLengthLimit: 0);

    private readonly record struct BlockSentEntry(long elapsedMs, uint blockSizeBytes, uint blockNumber);
    private readonly record struct RepeatRequestEntry(long elapsedMs, uint blockNumber);
    private readonly record struct WindowSendRateEntry(long timeMs, float bytesPerMs);
    private readonly record struct WindowResendRateEntry(long timeMs, float resendRatePerBlockSent);

    /// <summary>Runs from the first block on, by the program's clock.</summary>
    private sealed class Watch
    {
        private double? begun, ended;
        public long ElapsedMs => begun is { } start ? (long)(((ended ?? Clock.Running) - start) * 1000) : 0;
        public void Start() => begun ??= Clock.Running;
        public void Stop() => ended ??= Clock.Running;
    }
}
