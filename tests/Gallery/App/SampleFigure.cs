using App.Figures;
using AssetPacks;
using DeviceSdk.Devices;
using DeviceSdk.Figures;

namespace Gallery.App;

/// <summary>A figure that is connected for as long as the page likes.</summary>
internal sealed class SampleFigure(FigureType type, string name, OutfitValue outfit) : IFigureModel
{
    private readonly Dictionary<Type, object> told = new() { [typeof(OutfitValue)] = outfit };

    public FigureType FigureType => type;
    public IZEKODevice Device { get; } = new ZEKODeviceStub(name, name, 80);
    public VersionModel? AssetPackVersion => null;
    public VersionModel? GameEngineVersion => null;

    public bool TryGet<T>(out T value)
    {
        value = told.TryGetValue(typeof(T), out var known) ? (T)known : default!;
        return known is not null;
    }

    public void Set<T>(T value) => told[typeof(T)] = value!;
}
