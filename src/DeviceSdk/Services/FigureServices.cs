/*
 * Represents two services of a figure, its game engine and its friendship detection. Incoming
 * values pass through NotifySpecificObservers, which picks the listener method by the value's mode
 * and logs modes it does not know. In the other direction, the nested commands pack their
 * properties into a payload for one mode. Each service has an abstract command base that names the
 * only IO type its commands support.
 */
using DeviceSdk.Commands;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Services;

/// <summary>
/// The numbers are the mode numbers used in values and commands, so they must not be renumbered.
/// </summary>
public enum ZEKOMOSKGameEngineMode
{
    CHAL = 0,
    VERS = 1,
    EVENTS = 2,
}

public enum ZEKOMOSKFriendshipMode
{
    EVENTS = 0,
}

public interface IZEKOMOSKGameEngineDelegate : IZEKOServiceDelegate
{
    void DidUpdateChallenges(ZEKOMOSKGameEngine gameEngine, ZEKOValue? oldChallenges, ZEKOValue newChallenges);
    void DidUpdateVersions(ZEKOMOSKGameEngine gameEngine, ZEKOValue? oldAssets, ZEKOValue newAssets);
    void DidUpdateEvents(ZEKOMOSKGameEngine gameEngine, ZEKOValue? oldEvents, ZEKOValue newEvents);
}

public interface IZEKOMOSKFriendshipDelegate : IZEKOServiceDelegate
{
    void DidUpdateEvents(ZEKOMOSKFriendship friendship, ZEKOValue? oldEvents, ZEKOValue newEvents);
}

/// <summary>The game that runs inside a figure: what is played, its versions, and every event of play.</summary>
public sealed class ZEKOMOSKGameEngine(ZEKOService.Builder builder) : ZEKOService(builder)
{
    private static readonly ILog log = LogManager.GetLogger<ZEKOMOSKGameEngine>();

    public override string ServiceName => "MOSK Game Engine";
    /// <summary>
    /// VERS is the default here, not mode 0, so the versions are what the service deals with unless
    /// another mode is chosen.
    /// </summary>
    public override int DefaultModeNumber => (int)ZEKOMOSKGameEngineMode.VERS;

    /// <summary>
    /// Reads the VERS mode, the same value that listeners get through DidUpdateVersions. It is null
    /// while there is no value for that mode.
    /// </summary>
    public ZEKOValue? Assets => ValueForMode((int)ZEKOMOSKGameEngineMode.VERS);

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        // The range mirrors ZEKOMOSKGameEngineMode. A new mode needs a wider range here as well as
        // a case below, or its values end in the warning. Checking before the loop logs once per
        // value, not once per listener.
        if (newValue.Mode is < 0 or > 2)
        {
            log.Warn($"Received value update for unknown mode: {newValue.Mode}");
            return;
        }
        foreach (var listener in ListenersOf<IZEKOMOSKGameEngineDelegate>())
        {
            switch ((ZEKOMOSKGameEngineMode)newValue.Mode)
            {
                case ZEKOMOSKGameEngineMode.CHAL: listener.DidUpdateChallenges(this, oldValue, newValue); break;
                case ZEKOMOSKGameEngineMode.VERS: listener.DidUpdateVersions(this, oldValue, newValue); break;
                case ZEKOMOSKGameEngineMode.EVENTS: listener.DidUpdateEvents(this, oldValue, newValue); break;
            }
        }
    }

    public abstract class GameEngineCommand : ZEKOServiceCommand
    {
        private static readonly IOType[] MOSKGameEngineOnly = [IOType.ZEIOTypeMOSKGameEngine];
        public override IReadOnlyCollection<IOType> SupportedIOTypes => MOSKGameEngineOnly;
    }

    public sealed class SetChallengesCommand : GameEngineCommand
    {
        public ushort ID { get; set; }
        public ushort Status { get; set; }

        /// <summary>
        /// Both numbers are always written, ID first, as two bytes each. A property left unset is
        /// sent as 0.
        /// </summary>
        protected internal override CommandPayload MakeCommandPayload() =>
            WriteMode((int)ZEKOMOSKGameEngineMode.CHAL, new PayloadBuilder().PutUInt16(ID).PutUInt16(Status).GetBytes());
    }
}

/// <summary>Tells which figures are friends. It reports by itself from the start.</summary>
public sealed class ZEKOMOSKFriendship : ZEKOService
{
    private static readonly ILog log = LogManager.GetLogger<ZEKOMOSKFriendship>();

    /// <summary>
    /// Copies the default format and changes only its unit to raw, so mode, delta and notification
    /// setting stay as the base defines them. Doing it in the constructor means that no caller has
    /// to ask for the reports.
    /// </summary>
    public ZEKOMOSKFriendship(Builder builder) : base(builder) =>
        UpdateInputFormat(DefaultInputFormat with { Unit = ZEKOInputFormat.InputFormatUnit.ZEInputFormatUnitRaw });

    public override string ServiceName => "MOSK Friendship Service";
    public ZEKOValue? Events => ValueForMode((int)ZEKOMOSKFriendshipMode.EVENTS);

    protected override void NotifySpecificObservers(ZEKOValue? oldValue, ZEKOValue newValue)
    {
        if (newValue.Mode != (int)ZEKOMOSKFriendshipMode.EVENTS)
        {
            log.Warn($"Received value update for unknown mode: {newValue.Mode}");
            return;
        }
        foreach (var listener in ListenersOf<IZEKOMOSKFriendshipDelegate>()) listener.DidUpdateEvents(this, oldValue, newValue);
    }

    public abstract class FriendshipCommand : ZEKOServiceCommand
    {
        private static readonly IOType[] MOSKFriendship = [IOType.ZEIOTypeMOSKFriendship];
        /// <summary>
        /// Set in the shared constructor, so that it holds for every command derived from this one.
        /// The game engine's commands leave the setting as the base has it.
        /// </summary>
        protected FriendshipCommand() => MayBeReplaced = false;
        public override IReadOnlyCollection<IOType> SupportedIOTypes => MOSKFriendship;
    }

    public sealed class SetEventsCommand : FriendshipCommand
    {
        public short Event1Code { get; set; }
        public short Event2Code { get; set; }

        /// <summary>
        /// The two codes travel together in one payload of four bytes. To change one and keep the
        /// other, set both, as an unset code is sent as 0. They are signed, unlike the challenge's
        /// ID and Status.
        /// </summary>
        protected internal override CommandPayload MakeCommandPayload() =>
            WriteMode((int)ZEKOMOSKFriendshipMode.EVENTS, new PayloadBuilder().PutInt16(Event1Code).PutInt16(Event2Code).GetBytes());
    }
}
