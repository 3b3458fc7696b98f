using System.Diagnostics.CodeAnalysis;

namespace App.FigureManagement;

/// <summary>A figure while it is connected.</summary>
public interface IFigureModel
{
    string DeviceID { get; }

    /// <summary>What the figure last told of itself; one value of each type is kept.</summary>
    bool TryGet<T>([MaybeNullWhen(false)] out T value);
    void Set<T>(T value);
}
