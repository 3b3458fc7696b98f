using DeviceSdk.Figures;
using DeviceSdk.Messages;
using FigureSimulator.Hubs;
using FigureSimulator.Toys;

namespace FigureSimulator.Figures;

/// <summary>An interactive figure: dressed, sent through levels and held over tags, it tells the app what happens to it.</summary>
public sealed class Figure : HubToy
{
    /// <summary>The commonest kind of coin.</summary>
    public const byte CoinTag = 0x30;

    private readonly GameEngine gameEngine = new(50);
    private readonly Port tags = new(53, IOType.ZEIOTypeMOSKTag, new PortMode("TAG", 1, ModeInformationValueFormatType.TYPE_16BIT));
    private readonly Port outfit = new(54, IOType.ZEIOTypeMOSKOutfit, new PortMode("OUTFIT"));
    private readonly Play play;
    private readonly RadioService[] services;
    private ZEKORevision? nextFirmware;
    private OutfitValue costume;
    private FigureVersions versions;
    private bool hasCrown;
    private int adventures;

    public Figure(FigureKind kind, string id, string? name = null) : base(kind.Type, id, name ?? kind.Name)
    {
        Kind = kind;
        play = new Play(Tell);
        gameEngine.AskedForAll += () => play.TellAll(costume);
        gameEngine.AskedForGameMode += SetGameMode;
        Friendship.CodeChanged += RaiseChanged;
        ImageReceiver = new(this);
        services = [.. base.Services, ImageReceiver];
        LinkEnded += play.LinkDown;
        WentDark += play.Forget;
        WentDark += TakeOverFirmware;
        Add(gameEngine, new Port(51, IOType.ZEIOTypeMOSKGesture, new PortMode("GESTURE")),
            new Port(52, IOType.ZEIOTypeMOSKDisplay, new PortMode("DISPLAY") { IsOutput = true }), tags, outfit, Friendship);
        Firmware = new ZEKORevision(5, 1, 7, 0);
        Versions = new(kind.AssetPack, kind.AssetPack, kind.AssetPack, FigureFirmware.GameEngine, FigureFirmware.GameEngine);
        Costume = kind.Everyday;
    }

    internal event Action? CalledToRace;

    public FigureKind Kind { get; }

    public OutfitValue Costume
    {
        get => costume;
        set
        {
            if (!Set(ref costume, value)) return;
            outfit.SetValue(0, (float)value);
            Tell(FigureEvent.Wears(value));
        }
    }

    public FigureVersions Versions
    {
        get => versions;
        set
        {
            if (Set(ref versions, value)) gameEngine.Tell(value);
        }
    }

    public bool IsInLevel => play.IsInLevel;

    /// <summary>Also during the countdown.</summary>
    public bool IsInRace => play.IsInRace;

    /// <summary>Whether it plays in a game mode with a guard.</summary>
    public bool CanBeCaught => play.CanBeCaught;

    /// <inheritdoc cref="Play.Began"/>
    public double LevelBegan => play.Began;

    public TagId LastTag => play.LastTag;

    /// <summary>The coins collected in this level.</summary>
    public int Coins => play.Score;

    /// <summary>The game mode that the app has started; 0 for none.</summary>
    public int GameMode => play.GameMode;

    /// <summary>Whether the figure refuses the app's requests for a game mode.</summary>
    public bool RefusesGameModes { get; set; }

    /// <summary>The code that friends share, or that the app has given; else −1.</summary>
    public short FriendshipCode => Friendship.Code;

    /// <inheritdoc cref="Friendship.HasFriend"/>
    public bool HasFriend => Friendship.HasFriend;

    public bool HasCrown
    {
        get => hasCrown;
        internal set
        {
            if (Set(ref hasCrown, value)) Tell(FigureEvent.Crown(value));
        }
    }

    /// <summary>Whether another figure is in a level, too.</summary>
    internal bool HasCompany { get; set; }

    internal ImageReceiver ImageReceiver { get; }
    public override IReadOnlyList<RadioService> Services => services;

    internal Friendship Friendship { get; } = new(55);

    protected override (byte LastNetwork, byte Status) Network =>
        FriendshipCode == Friendship.NoCode ? ((byte)0, (byte)0) : ((byte)FriendshipCode, (byte)(FriendshipCode >> 8));

    /// <summary>Sends the figure through its start portal.</summary>
    public void StartLevel() => StartLevel(Kind.StartPortal);

    public void StartLevel(TagId portal)
    {
        ScanTag(portal);
        Do(play.StartLevel);
    }

    /// <summary>Starts a race, in which the figure's friends take part.</summary>
    public void StartRace()
    {
        JoinRace();
        CalledToRace?.Invoke();
    }

    internal void JoinRace() => Do(play.StartRace);

    /// <summary>Lets the figure play in a game mode from its next level on, as if chosen at the figure itself; 0 ends the mode.</summary>
    public void EnterGameMode(int code) => Do(() => play.SetGameMode(code));

    /// <summary>In a game mode with a guard: the figure moved while the guard looked.</summary>
    public void GetCaught() => Do(play.GetCaught);

    /// <summary>Lets the figure meet the next thing of a level, or of a race.</summary>
    public void MeetSomething()
    {
        if (IsInLevel) Adventures.Meet(this, adventures++, play.IsInRace);
    }

    public void CollectCoin() => CollectCoins(CoinTag, 1);

    /// <param name="kind">What gave the coins, by the number that the figure reports.</param>
    public void CollectCoins(byte kind, int number) => Do(() => play.Earn(kind, number));

    public void ScanTag(TagId tag)
    {
        if (!IsOn) return;
        tags.SetValue(0, (float)tag);
        play.Scan(tag);
    }

    /// <param name="option">0 to 3.</param>
    public void ChooseBlock(TagEventDescriptors block, int option) => Do(() => Tell(FigureEvent.BlockChosen(block, option)));

    public void Finish() => Do(play.Finish);

    /// <summary>Describes an event of the figure; null for other values.</summary>
    internal string? Understand(MessagePortValueSingle value) =>
        value.portID != gameEngine.Id || FigureEgressEventWrapper.Read(value.rawInputValue) is not { } happened ? null
        : happened == FigureEvent.Wears(Kind.Everyday) ? "costume Everyday"
        : happened.Describe();

    internal void Tell(FigureEgressEventWrapper happened)
    {
        gameEngine.Tell(happened);
        RaiseChanged();
    }

    /// <summary>Restarts the figure with new firmware, after the time for a goodbye.</summary>
    internal void RestartWith(ZEKORevision firmware)
    {
        nextFirmware = firmware;
        Later.In(GoodbyeSeconds, () =>
        {
            if (nextFirmware is not null) Obey(HubAction.REBOOT);
        });
    }

    internal void HangUp() => Disconnect();

    /// <summary>Starts the firmware that was received last, however the figure was switched off.</summary>
    private void TakeOverFirmware()
    {
        if (nextFirmware is not { } taken) return;
        (Firmware, nextFirmware) = (taken, null);
        Versions = Versions with { Engine = FigureFirmware.GameEngine };
    }

    private void Do(Action action)
    {
        if (IsOn) action();
    }

    private void SetGameMode(int code)
    {
        if (code != 0 && RefusesGameModes) Tell(FigureEvent.GameModeReady(-1));
        else play.SetGameMode(code);
    }
}
