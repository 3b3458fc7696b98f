using Engine.Time;
using Tmds.DBus.Protocol;

namespace Radio;

/// <summary>
/// An adapter's search for devices. The service refuses calls about a search while it still carries out an earlier one, so each call waits
/// for the one before it. The last call of <see cref="Switch"/> decides whether the adapter searches in the end.
/// </summary>
internal sealed class Search(BluetoothService service, string adapter, string[] wantedServices) : IDisposable
{
    private const double SecondsUntilRetry = 0.5;

    private bool isWanted, isRunning, isCalling, isOver;

    public event Action? Begun;

    /// <summary>Raised with the reason for which the adapter does not search.</summary>
    public event Action<DBusExceptionBase>? Failed;

    public async void Switch(bool on)
    {
        isWanted = on;
        if (isCalling) return;
        isCalling = true;
        while (isWanted != isRunning && !isOver) await Call(isWanted);
        isCalling = false;
        if (isRunning && !isOver) Begun?.Invoke();
    }

    /// <summary>Ends the object without a call: the adapter has gone, or was switched off.</summary>
    public void Dispose() => isOver = true;

    private async Task Call(bool on)
    {
        try
        {
            if (on)
            {
                await service.Call(adapter, BluetoothService.Adapter, "SetDiscoveryFilter", new()
                {
                    ["Transport"] = "le", ["DuplicateData"] = true, ["UUIDs"] = VariantValue.Array(wantedServices),
                });
                await service.Call(adapter, BluetoothService.Adapter, "StartDiscovery");
            }
            else await service.Call(adapter, BluetoothService.Adapter, "StopDiscovery");
            isRunning = on;
        }
        catch (DBusErrorReplyException error) when (error.ErrorName == BluetoothService.InProgress)
        {
            await Frames.Delay(SecondsUntilRetry);
        }
        catch (DBusExceptionBase error)
        {
            isRunning = false;
            if (on) isWanted = false;
            if (!isOver) Failed?.Invoke(error);
        }
    }
}
