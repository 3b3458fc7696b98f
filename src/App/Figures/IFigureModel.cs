using System.Diagnostics.CodeAnalysis;
using AssetPacks;
using DeviceSdk.Devices;

namespace App.Figures;

/// <summary>A figure while it is connected.</summary>
public interface IFigureModel
{
    FigureType FigureType { get; }
    IZEKODevice Device { get; }
    string DeviceID => Device.DeviceID;
    string? DeviceName => Device.DeviceName;

    /// <summary>None until the figure has told it.</summary>
    VersionModel? AssetPackVersion { get; }
    VersionModel? GameEngineVersion { get; }

    /// <summary>What the figure last told of itself; one value of each type is kept.</summary>
    bool TryGet<T>([MaybeNullWhen(false)] out T value);
    void Set<T>(T value);
}
