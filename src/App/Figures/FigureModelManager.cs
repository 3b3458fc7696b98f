using DeviceSdk.Figures;
using Engine.Injection;
using Foundation.Logging;

namespace App.Figures;

/// <summary>The figures that are connected, and what they tell.</summary>
public interface IFigureModelManager
{
    EventSubscription<OutfitValue> OutfitSubscription { get; }
    EventSubscription<TagId> TagIdSubscription { get; }
    EventSubscription<DeviceName> NameSubscription { get; }
    EventSubscription<FigureConnectedState> ConnectedSubscription { get; }

    /// <summary>In the order in which they came.</summary>
    IReadOnlyList<IFigureModel> FigureModels { get; }
    bool IsFigureConnected { get; }
}

public sealed class FigureModelManager : IFigureModelManager
{
    private readonly IMoskLogger logger = new MoskLogger<FigureModelManager>();
    private readonly List<IFigureModel> figureModels = [];

    public FigureModelManager()
    {
        OutfitSubscription = new(figureModels);
        TagIdSubscription = new(figureModels);
        NameSubscription = new(figureModels);
        ConnectedSubscription = new(figureModels);
    }

    public EventSubscription<OutfitValue> OutfitSubscription { get; }
    public EventSubscription<TagId> TagIdSubscription { get; }
    public EventSubscription<DeviceName> NameSubscription { get; }
    public EventSubscription<FigureConnectedState> ConnectedSubscription { get; }
    public IReadOnlyList<IFigureModel> FigureModels => figureModels;
    public bool IsFigureConnected => figureModels.Count > 0;

    public void Add(IFigureModel figure)
    {
        figureModels.Add(figure);
        Update(figure, new FigureConnectedState(true, figure.FigureType), ConnectedSubscription);
        Update(figure, new DeviceName(figure.DeviceName), NameSubscription);
    }

    /// <summary>The figure is out of the list before anybody hears of it.</summary>
    public void Remove(string deviceId)
    {
        if (figureModels.Find(figure => figure.DeviceID == deviceId) is not { } gone)
        {
            logger.Warning($"Figure with deviceID: {deviceId} was not found. Cannot remove it from the figureModels list.");
            return;
        }
        figureModels.Remove(gone);
        Update(gone, new FigureConnectedState(false, gone.FigureType), ConnectedSubscription);
        logger.Debug($"Device with deviceID {deviceId} was removed. Devices left in figureModel list: {figureModels.Count}.");
    }

    /// <summary>The figure says what it wears now. Listeners hear it while the figure still holds what it wore before.</summary>
    public void UpdateFigureModel(IFigureModel figure, OutfitValue outfit)
    {
        OutfitSubscription.Invoke(figure.DeviceID, outfit);
        figure.Set(outfit);
        logger.Info($"Costume changed on {figure.FigureType}: [{outfit}]");
    }

    private static void Update<T>(IFigureModel figure, T value, EventSubscription<T> subscription)
    {
        figure.Set(value);
        subscription.Invoke(figure.DeviceID, value);
    }
}

internal sealed class FigureModelManagerInstaller : Installer
{
    public override void InstallBindings() => Bind<FigureModelManager>().ToSelfAndInterfaces().AtOnce();
}
