namespace App.Figures;

public enum FigureType { Unknown = -1, Pelto = 3, Varno = 4, Lirra = 5 }

public sealed record FigureConnectedState(bool IsConnected, FigureType FigureType)
{
    public override string ToString() => IsConnected ? "Connected" : "Disconnected";
}
