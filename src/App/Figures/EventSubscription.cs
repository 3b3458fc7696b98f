namespace App.Figures;

/// <summary>
/// One attribute of all figures. Whoever subscribes hears at once what each of them holds, and then every change, with
/// the figure's id.
/// </summary>
/// <param name="figures">The registry's own list.</param>
public sealed class EventSubscription<T>(IReadOnlyList<IFigureModel> figures)
{
    public event Action<string, T>? Change;

    public void Subscribe(Action<string, T> subscriber)
    {
        Change += subscriber;
        foreach (var figure in figures)
            if (figure.TryGet<T>(out var value)) subscriber(figure.DeviceID, value);
    }

    public void Unsubscribe(Action<string, T> subscriber) => Change -= subscriber;
    internal void Invoke(string deviceId, T value) => Change?.Invoke(deviceId, value);
}
