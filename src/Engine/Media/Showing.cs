using Engine.Pictures;
using Engine.Storage;
using Engine.Time;
using Engine.Web;

namespace Engine.Media;

/// <summary>All that belongs to one video, from the request for it until it is stopped.</summary>
internal sealed class Showing : IDisposable
{
    /// <summary>How long before the end the next round begins to be decoded: its first pictures take a while on a busy machine.</summary>
    private const double SecondsToStart = 1;

    private WebCall? fetching;
    private VideoDecoder? decoder;

    /// <summary>Decodes the next round of a video that loops: its first pictures would come late if that began with the round.</summary>
    private VideoDecoder? nextRound;

    /// <summary>Null until the video is loaded.</summary>
    public VideoFile? File { get; private set; }
    public MediaTrack? AudioTrack { get; set; }
    public MediaTrack? TextTrack { get; set; }
    public Sound? Sound { get; set; }
    public Subtitle[] Subtitles { get; set; } = [];

    public bool IsPrepared { get; set; }
    public bool HasPicture { get; set; }
    public bool IsSeeking { get; set; }
    public bool IsStalled { get; set; }

    /// <summary>For how many seconds the next picture has been due.</summary>
    public double Waited { get; set; }
    public double Time { get; set; }
    public double Length => File is null ? 0 : File.FrameCount / File.FrameRate;
    public long Frame => File is null ? 0 : Math.Min((long)(Time * File.FrameRate + 1e-6), File.FrameCount - 1);
    public bool IsLate => decoder is { IsOver: false } && decoder.Next <= Frame;

    public async Task<(VideoError Error, string Text)> Load(string path, IEnumerable<(string Name, string Value)> headers)
    {
        if (path.Contains("://", StringComparison.Ordinal))
        {
            fetching = WebCall.Get(path);
            fetching.Headers.AddRange(headers);
            fetching.IntoFile = path = Path.Combine(Folders.Passing, $"video-{Guid.NewGuid():N}");
            await fetching.Send();
            if (fetching.Result != WebResult.Success) return (VideoError.Load, fetching.Error);
        }
        else if (!System.IO.File.Exists(path)) return (VideoError.Load, $"There is no file {path}.");
        using (RealWork.Begin()) File = await Task.Run(() => VideoFile.Read(path));
        return File is null ? (VideoError.Decode, "The file holds no video.") : default;
    }

    public void GoTo(long frame)
    {
        Time = frame / File!.FrameRate;
        if (File.IsStill || decoder is not null && File.FrameCount == 1) return; // the only picture is shown already
        decoder?.Dispose();
        if (frame == 0 && nextRound is not null) (decoder, nextRound) = (nextRound, null);
        else decoder = new(File, frame);
    }

    public void PrepareNextRound()
    {
        if (decoder is not null && File!.FrameCount > 1 && Length - Time < SecondsToStart) nextRound ??= new(File, 0);
    }

    /// <summary>Draws the last picture whose time has come; false if there is no new one.</summary>
    public bool DrawNewest(Texture into)
    {
        if (decoder is null) return !HasPicture; // without a decoder, an empty picture stands for all
        // The hand-driven clock waits for the decoder, as for all other background work.
        var patience = Clock.IsHandDriven ? TimeSpan.FromSeconds(10) : TimeSpan.Zero;
        Pixel[]? newest = null;
        while (decoder.Next <= Frame && decoder.TryTake(out var pixels, patience))
        {
            if (newest is not null) decoder.Return(newest);
            newest = pixels;
        }
        if (newest is null) return false;
        decoder.Return(into.Exchange(newest));
        return true;
    }

    public void Dispose()
    {
        fetching?.Abort();
        decoder?.Dispose();
        nextRound?.Dispose();
        if (fetching is { IntoFile: { } fetched }) System.IO.File.Delete(fetched);
    }
}
