using Engine.Injection;

namespace App.FigureManagement;

/// <summary>The figures that are connected, and what they tell.</summary>
public interface IFigureModelManager
{
    EventSubscription<TagId> TagIdSubscription { get; }
    EventSubscription<FigureConnectedState> ConnectedSubscription { get; }

    /// <summary>In the order in which they came.</summary>
    IReadOnlyList<IFigureModel> FigureModels { get; }
    bool IsFigureConnected { get; }
}

public sealed class FigureModelManager : IFigureModelManager
{
    private readonly List<IFigureModel> figureModels = [];

    public FigureModelManager()
    {
        TagIdSubscription = new(figureModels);
        ConnectedSubscription = new(figureModels);
    }

    public EventSubscription<TagId> TagIdSubscription { get; }
    public EventSubscription<FigureConnectedState> ConnectedSubscription { get; }
    public IReadOnlyList<IFigureModel> FigureModels => figureModels;
    public bool IsFigureConnected => figureModels.Count > 0;
}

internal sealed class FigureModelManagerInstaller : Installer
{
    public override void InstallBindings() => Bind<FigureModelManager>().ToSelfAndInterfaces().AtOnce();
}
