using DeviceSdk.Commands;
using DeviceSdk.Messages;

namespace DeviceSdk.Devices;

public enum ServiceState
{
    Connected = 0,
    Disconnected = 1,
}

/// <summary>
/// One IO attached to a hub, or one of a figure's own services. A new input format holds when the device reports it.
/// </summary>
public interface IZEKOService
{
    string ServiceName { get; }
    ServiceState State { get; }
    ZEKOConnectInfo ConnectInfo { get; }
    IZEKODevice Device { get; }
    bool IsInternalService { get; }
    IOType ioType { get; }

    ZEKOAttachedIOModeInformation ModeInformation { get; }
    ZEKOModeInformation? modeInformationForModeNo(int mode);
    ZEKOModeInformation? modeInformationForModeName(string modeName);

    ZEKOInputFormat DefaultInputFormat { get; }

    /// <summary>Null until the device has reported one, and while several modes are combined.</summary>
    ZEKOInputFormat? InputFormat { get; }
    void UpdateInputFormat(ZEKOInputFormat inputFormat);
    void UpdateCurrentInputFormatWithNewMode(int mode);

    ZEKOInputFormatCombined? InputFormatCombined { get; }
    void AddCombinedMode(int modeNumber, int deltaInterval);
    void ActivateCombinedModes();
    void ResetCombinedModesConfiguration();

    void ActivateBehaviorNumber(int behavior);
    void DeactivateActiveBehavior();

    /// <summary>The latest value of that mode since the input format was set.</summary>
    ZEKOValue? ValueForMode(int mode);
    void SendReadValueRequest();
    void SendResetStateRequest();

    void RegisterDelegate(IZEKOServiceDelegate listener);
    void UnregisterDelegate(IZEKOServiceDelegate listener);

    /// <param name="completionAction">Called once: true when the device has carried the command out.</param>
    void SendCommand(ZEKOServiceCommand command, Action<bool>? completionAction = null);
}

/// <summary>Marks the listeners of services; what they hear follows from the further interfaces they implement.</summary>
public interface IZEKOServiceDelegate;

public interface IZEKOGeneralServiceDelegate : IZEKOServiceDelegate
{
    void DidChangeState(IZEKOService service, ServiceState oldState, ServiceState newState);
    void DidUpdateInputFormat(IZEKOService service, ZEKOInputFormat? oldFormat, ZEKOInputFormat? newFormat);
    void DidUpdateInputFormatCombined(IZEKOService service, ZEKOInputFormatCombined? oldFormat, ZEKOInputFormatCombined? newFormat);
    void DidUpdateValueData(IZEKOService service, ZEKOValue? oldValue, ZEKOValue newValue);
}
