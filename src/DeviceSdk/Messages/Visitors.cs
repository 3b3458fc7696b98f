/*
 * Defines the receiving side of message dispatch, as one interface for each level of the message
 * hierarchy and one abstract class with empty methods for each interface. A message's visitWith
 * calls the one method that fits its class and hands arg through unchanged. Where a method takes a
 * group of messages, its handler can call visitWith on the message again with the visitor of the
 * next level, and so narrow it down step by step. The methods return nothing, so results travel
 * through arg or through the visitor's own fields.
 */
namespace DeviceSdk.Messages;

// A receiver of messages implements the visitor of the level that it handles. The abstract classes ignore every message
// whose method is not overridden.

public interface ZekoMessage_Visitor<T>
{
    void handle_MessagePortConnectivityRelated(MessagePortConnectivityRelated message, T arg);
    /// <summary>
    /// Receives, among others, the requests and answers about port modes. To tell them apart, pass
    /// a MessagePortMetadataRelated_Visitor to the message's visitWith.
    /// </summary>
    void handle_MessagePortMetadataRelated(MessagePortMetadataRelated message, T arg);
    /// <summary>
    /// Receives, among others, output commands and combined values, which a
    /// MessagePortDynamicsRelated_Visitor tells apart.
    /// </summary>
    void handle_MessagePortDynamicsRelated(MessagePortDynamicsRelated message, T arg);
    void handle_MessageHubProperty(MessageHubProperty message, T arg);
    void handle_MessageHubAction(MessageHubAction message, T arg);
    void handle_MessageHubAlert(MessageHubAlert message, T arg);
    void handle_MessageFirmwareBootMode(MessageFirmwareBootMode message, T arg);
    void handle_MessageError(MessageError message, T arg);
    /// <summary>
    /// Single values come here directly, because their class derives from ZekoMessage; combined
    /// values come through the dynamics group. A receiver that wants both has to handle both
    /// levels.
    /// </summary>
    void handle_MessagePortValueSingle(MessagePortValueSingle message, T arg);
    /// <summary>
    /// Splitting and joining have a method each, and none exists for their shared base
    /// MessageVirtualPortSetup.
    /// </summary>
    void handle_MessageVirtualPortSetupDisconnect(MessageVirtualPortSetupDisconnect message, T arg);
    void handle_MessageVirtualPortSetupConnect(MessageVirtualPortSetupConnect message, T arg);
    /// <summary>
    /// Feedback arrives at this level although the command that it answers belongs to the dynamics
    /// group.
    /// </summary>
    void handle_MessagePortOutputCommandFeedback(MessagePortOutputCommandFeedback message, T arg);
}

/// <summary>
/// The three methods have the same signatures as those in ZekoMessage_Visitor, so a class that
/// implements both interfaces with the same T can serve them with one set of public methods.
/// </summary>
public interface MessagePortRelated_Visitor<T>
{
    void handle_MessagePortConnectivityRelated(MessagePortConnectivityRelated message, T arg);
    void handle_MessagePortMetadataRelated(MessagePortMetadataRelated message, T arg);
    void handle_MessagePortDynamicsRelated(MessagePortDynamicsRelated message, T arg);
}

/// <summary>
/// Tells detached, attached and virtually attached devices apart; each has its own method, so a
/// receiver needs no test of an event code.
/// </summary>
public interface MessagePortConnectivityRelated_Visitor<T>
{
    void handle_MessageHubAttachedIODetached(MessageHubAttachedIODetached message, T arg);
    void handle_MessageHubAttachedIOAttached(MessageHubAttachedIOAttached message, T arg);
    void handle_MessageHubAttachedIOVirtualAttached(MessageHubAttachedIOVirtualAttached message, T arg);
}

/// <summary>
/// Holds both directions of the metadata exchange: the requests and the answers to them.
/// </summary>
public interface MessagePortMetadataRelated_Visitor<T>
{
    void handle_MessagePortInformationRequest(MessagePortInformationRequest message, T arg);
    void handle_MessagePortModeInformationRequest(MessagePortModeInformationRequest message, T arg);
    void handle_MessagePortInformation(MessagePortInformation message, T arg);
    /// <summary>
    /// Covers all kinds of mode information. The handler passes a
    /// MessagePortModeInformation_Visitor to the message's other visitWith overload to reach the
    /// concrete kind.
    /// </summary>
    void handle_MessagePortModeInformation(MessagePortModeInformation message, T arg);
}

/// <summary>
/// Splits the answers about a port as a whole, whereas MessagePortModeInformation_Visitor splits
/// those about one of its modes.
/// </summary>
public interface MessagePortInformation_Visitor<T>
{
    void handle_MessagePortInformationModeInfo(MessagePortInformationModeInfo message, T arg);
    void handle_MessagePortInformationAllowedCombinations(MessagePortInformationAllowedCombinations message, T arg);
}

/// <summary>
/// One method for each arm of MessagePortModeInformation.parse. A new kind needs its enum value,
/// its arm, its class, a method here and an empty one in the abstract class.
/// </summary>
public interface MessagePortModeInformation_Visitor<T>
{
    void handle_MessagePortModeInformationName(MessagePortModeInformationName message, T arg);
    void handle_MessagePortModeInformationRaw(MessagePortModeInformationRaw message, T arg);
    void handle_MessagePortModeInformationPct(MessagePortModeInformationPct message, T arg);
    void handle_MessagePortModeInformationSI(MessagePortModeInformationSI message, T arg);
    void handle_MessagePortModeInformationSymbol(MessagePortModeInformationSymbol message, T arg);
    void handle_MessagePortModeInformationMapping(MessagePortModeInformationMapping message, T arg);
    void handle_MessagePortModeInformationValueFormat(MessagePortModeInformationValueFormat message, T arg);
}

/// <summary>
/// Input format setups, input formats, combined values and output commands share this level; a
/// receiver of values alone can derive from the abstract class and override one method.
/// </summary>
public interface MessagePortDynamicsRelated_Visitor<T>
{
    void handle_MessagePortInputFormatSetupSingle(MessagePortInputFormatSetupSingle message, T arg);
    void handle_MessagePortInputFormatSetupCombined(MessagePortInputFormatSetupCombined message, T arg);
    void handle_MessagePortValueCombined(MessagePortValueCombined message, T arg);
    void handle_MessagePortInputFormatSingle(MessagePortInputFormatSingle message, T arg);
    void handle_MessagePortInputFormatCombined(MessagePortInputFormatCombined message, T arg);
    void handle_MessagePortOutputCommand(MessagePortOutputCommand message, T arg);
}

/// <summary>
/// Base for receivers that care about a few messages only. Override the methods; one that is merely
/// declared again under the same name hides the empty one, and the message still ends up there. A
/// receiver that must not miss a kind does better to implement the interface, since the compiler
/// then demands each method.
/// </summary>
public abstract class Abstract_ZekoMessage_Visitor<T> : ZekoMessage_Visitor<T>
{
    public virtual void handle_MessagePortConnectivityRelated(MessagePortConnectivityRelated message, T arg) { }
    public virtual void handle_MessagePortMetadataRelated(MessagePortMetadataRelated message, T arg) { }
    /// <summary>
    /// Left empty, this drops the whole dynamics group, output commands and combined values
    /// included, as nothing below this level is called on its own.
    /// </summary>
    public virtual void handle_MessagePortDynamicsRelated(MessagePortDynamicsRelated message, T arg) { }
    public virtual void handle_MessageHubProperty(MessageHubProperty message, T arg) { }
    public virtual void handle_MessageHubAction(MessageHubAction message, T arg) { }
    public virtual void handle_MessageHubAlert(MessageHubAlert message, T arg) { }
    public virtual void handle_MessageFirmwareBootMode(MessageFirmwareBootMode message, T arg) { }
    public virtual void handle_MessageError(MessageError message, T arg) { }
    public virtual void handle_MessagePortValueSingle(MessagePortValueSingle message, T arg) { }
    public virtual void handle_MessageVirtualPortSetupDisconnect(MessageVirtualPortSetupDisconnect message, T arg) { }
    public virtual void handle_MessageVirtualPortSetupConnect(MessageVirtualPortSetupConnect message, T arg) { }
    public virtual void handle_MessagePortOutputCommandFeedback(MessagePortOutputCommandFeedback message, T arg) { }
}

/// <summary>
/// For receivers that start at the port level and need only some of the three groups.
/// </summary>
public abstract class Abstract_MessagePortRelated_Visitor<T> : MessagePortRelated_Visitor<T>
{
    public virtual void handle_MessagePortConnectivityRelated(MessagePortConnectivityRelated message, T arg) { }
    public virtual void handle_MessagePortMetadataRelated(MessagePortMetadataRelated message, T arg) { }
    public virtual void handle_MessagePortDynamicsRelated(MessagePortDynamicsRelated message, T arg) { }
}

public abstract class Abstract_MessagePortConnectivityRelated_Visitor<T> : MessagePortConnectivityRelated_Visitor<T>
{
    public virtual void handle_MessageHubAttachedIODetached(MessageHubAttachedIODetached message, T arg) { }
    public virtual void handle_MessageHubAttachedIOAttached(MessageHubAttachedIOAttached message, T arg) { }
    public virtual void handle_MessageHubAttachedIOVirtualAttached(MessageHubAttachedIOVirtualAttached message, T arg) { }
}

/// <summary>
/// An override for one kind of message leaves the other three without effect.
/// </summary>
public abstract class Abstract_MessagePortMetadataRelated_Visitor<T> : MessagePortMetadataRelated_Visitor<T>
{
    public virtual void handle_MessagePortInformationRequest(MessagePortInformationRequest message, T arg) { }
    public virtual void handle_MessagePortModeInformationRequest(MessagePortModeInformationRequest message, T arg) { }
    public virtual void handle_MessagePortInformation(MessagePortInformation message, T arg) { }
    /// <summary>
    /// As long as this is empty, no MessagePortModeInformation_Visitor is reached from here.
    /// </summary>
    public virtual void handle_MessagePortModeInformation(MessagePortModeInformation message, T arg) { }
}

public abstract class Abstract_MessagePortInformation_Visitor<T> : MessagePortInformation_Visitor<T>
{
    public virtual void handle_MessagePortInformationModeInfo(MessagePortInformationModeInfo message, T arg) { }
    public virtual void handle_MessagePortInformationAllowedCombinations(MessagePortInformationAllowedCombinations message, T arg) { }
}

/// <summary>
/// Suits a receiver that gathers only some facts about a mode, such as its name and symbol; the
/// other answers pass without an effect.
/// </summary>
public abstract class Abstract_MessagePortModeInformation_Visitor<T> : MessagePortModeInformation_Visitor<T>
{
    public virtual void handle_MessagePortModeInformationName(MessagePortModeInformationName message, T arg) { }
    public virtual void handle_MessagePortModeInformationRaw(MessagePortModeInformationRaw message, T arg) { }
    public virtual void handle_MessagePortModeInformationPct(MessagePortModeInformationPct message, T arg) { }
    public virtual void handle_MessagePortModeInformationSI(MessagePortModeInformationSI message, T arg) { }
    public virtual void handle_MessagePortModeInformationSymbol(MessagePortModeInformationSymbol message, T arg) { }
    public virtual void handle_MessagePortModeInformationMapping(MessagePortModeInformationMapping message, T arg) { }
    public virtual void handle_MessagePortModeInformationValueFormat(MessagePortModeInformationValueFormat message, T arg) { }
}

/// <summary>
/// Commands as well as values pass through here, so an override should be chosen by message and not
/// by direction.
/// </summary>
public abstract class Abstract_MessagePortDynamicsRelated_Visitor<T> : MessagePortDynamicsRelated_Visitor<T>
{
    public virtual void handle_MessagePortInputFormatSetupSingle(MessagePortInputFormatSetupSingle message, T arg) { }
    public virtual void handle_MessagePortInputFormatSetupCombined(MessagePortInputFormatSetupCombined message, T arg) { }
    public virtual void handle_MessagePortValueCombined(MessagePortValueCombined message, T arg) { }
    public virtual void handle_MessagePortInputFormatSingle(MessagePortInputFormatSingle message, T arg) { }
    public virtual void handle_MessagePortInputFormatCombined(MessagePortInputFormatCombined message, T arg) { }
    public virtual void handle_MessagePortOutputCommand(MessagePortOutputCommand message, T arg) { }
}
