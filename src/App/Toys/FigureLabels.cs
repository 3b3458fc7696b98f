namespace App.Toys;

/// <summary>The keys of all texts about one kind of figure.</summary>
public sealed record FigureLabels(
    string Name, FigureUpdateLabels UpdateLabels, FigureRestoreLabels RestoreLabels, FigureReconnectLabels ReconnectLabels,
    string Connected, string IconTitle);

public readonly record struct FigureUpdateLabels(string FigureNeedsFirmwareUpdate, string FigureIsUpdating, string DoNotTurnFigureOff);

public readonly record struct FigureRestoreLabels(string ConfirmFigureRestore, string DoNotTurnFigureOff, string UpdatingFigure,
    string PressStart);

public readonly record struct FigureReconnectLabels(
    string FigureIsReconnecting, string FigureIsDisconnected, string ConnectFigureAgain, string BleConnectAgainTitle,
    string BleConnectAgainBody);

public static class FigureLabelGetter
{
    public static FigureLabels GetFigureLabels(FigureType type) => type switch
    {
        FigureType.Pelto or FigureType.Varno or FigureType.Lirra => Of(type),
        FigureType.Unknown => throw new ArgumentException($"FigureType {type}: No FigureLabels found."),
        _ => throw new ArgumentException($"FigureType {type}: not accounted for in switch case."),
    };

    public static string GetFigureFlashStepLocalizationKey(FigureType type) => GetFigureLabels(type).UpdateLabels.FigureNeedsFirmwareUpdate;

    private static FigureLabels Of(FigureType name)
    {
        var pressStart = $"MOSK_DEVICE_UPDATE/Press Start To Restore {name}";
        return new($"MOSK_UI/ZEKO {name}",
            new($"MOSK_DEVICE_UPDATE/{name} needs an update", $"MOSK_DEVICE_UPDATE/Zeko {name} Updating",
                $"MOSK_DEVICE_UPDATE/Do Not Turn Off Zeko {name}"),
            new(name == FigureType.Pelto ? pressStart : $"MOSK_DEVICE_UPDATE/Confirm Restore {name}",
                $"MOSK_DEVICE_UPDATE/Restore Do Not Turn Off {name}", $"MOSK_DEVICE_UPDATE/Restore {name}", pressStart),
            new($"MOSK_DEVICE_UPDATE/Zeko {name} Reconnecting", $"MOSK_DEVICE_UPDATE/{name} Disconnected",
                $"MOSK_DEVICE_UPDATE/Press BLE button to connect again to {name}", $"MOSK_DEVICE_UPDATE/Pair with ZEKO {name}",
                $"MOSK_DEVICE_UPDATE/Continue update ZEKO {name}"),
            $"MOSK_DEVICE_UPDATE/{name} Connected", $"MOSK_SETTINGS/Your ZEKO {name} Icon");
    }
}
