namespace DeviceSdk.Devices;

/// <summary>Why a hub refused a command; numbered like the protocol's error codes.</summary>
public enum MessageErrorType
{
    ZEMessageErrorTypeACK = 1,
    ZEMessageErrorTypeNACK = 2,
    ZEMessageErrorTypeBufferOverFlow = 3,
    ZEMessageErrorTypeTimeout = 4,
    ZEMessageErrorTypeCommandNotRecognized = 5,
    ZEMessageErrorTypeInvalidUse = 6,
}

/// <summary>Which command it refused; numbered like the protocol's message types.</summary>
public enum MessageType
{
    ZEMessageTypeHubProperties = 1,
    ZEMessageTypeHubActions = 2,
    ZEMessageTypeHubAlerts = 3,
    ZEMessageTypeHubAttachedIO = 4,
    ZEMessageTypeError = 5,
    ZEMessageTypeFirmwareUpdateBootMode = 16,
    ZEMessageTypePortInformationRequest = 33,
    ZEMessageTypePortModeInformationRequest = 34,
    ZEMessageTypePortInputFormatSetupSingle = 65,
    ZEMessageTypePortInputFormatSetupCombined = 66,
    ZEMessageTypePortInformation = 67,
    ZEMessageTypePortModeInformation = 68,
    ZEMessageTypePortValueSingle = 69,
    ZEMessageTypePortValueCombined = 70,
    ZEMessageTypePortInputFormatSingle = 71,
    ZEMessageTypePortInputFormatCombined = 72,
    ZEMessageTypeVirtualPortSetup = 97,
    ZEMessageTypePortOutputCommand = 129,
    ZEMessageTypePortOutputCommandFeedback = 130,
    ZEMessageTypeHubUnknown = 255,
}
