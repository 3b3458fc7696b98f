using Engine;
using Engine.Time;
using Newtonsoft.Json;

namespace ProductGlue.Downloads;

public enum SkuDownloadState { Downloading, Paused, Complete, Error }

public enum DownloadResult { Success, Stopped, ErrorGeneric, ErrorNoInternet, ErrorOutOfStorage }

/// <summary>A set that the user wants to keep on the device, in its stored form.</summary>
public sealed class SkuDownload
{
    /// <summary>From 0 to 1 for each model of the set in turn. It is not stored.</summary>
    public readonly DownloadProgress Progress = new();

    /// <summary>Raised when the download has ended or been stopped.</summary>
    public event Action<DownloadResult>? OnCompleteCallback;

    public string Sku { get; set; } = "";
    public SkuDownloadState State { get; set; }

    internal void Complete(DownloadResult result)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(OnCompleteCallback)) Guard.Run(() => listener(result), this);
    }
}

[JsonObject(MemberSerialization.OptIn)]
public sealed class DownloadProgress : IProgress<float>
{
    private readonly Guid _guid = Guid.NewGuid();

    public event Action<float>? ProgressChanged;

    public void Report(float value)
    {
        EngineLog.Info($"[{_guid}] Progress : {value}");
        ProgressChanged?.Invoke(value);
    }
}
