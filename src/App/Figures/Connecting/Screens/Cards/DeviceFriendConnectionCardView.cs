using App.Figures.Pictures;
using App.Toys;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using UiTools.TweenSequencer;

namespace App.Figures.Connecting.Screens.Cards;

/// <summary>The card of two friends that are connected together. The second is a silhouette until it has been found.</summary>
public sealed class DeviceFriendConnectionCardView : DeviceConnectionCardView
{
    [Designed] public FigureImageSelector friendImageSelector = null!;
    [Designed] public TweenAnimationController switchIconsAnimationController = null!;

    /// <summary>Shown in place of the friend until it has been found.</summary>
    [Designed] public Picture shade = null!;

    /// <summary>The id of the friend that is shown; null as long as it is missing.</summary>
    public string? Friend { get; private set; }
    public short FriendshipCode { get; private set; } = FriendshipServiceAccess.NoFriendshipCode;

    protected override string ConnectLocalizationKey => "MOSK_UI/Connect the 2 figures";

    public override void SetupView(IZEKODevice device)
    {
        base.SetupView(device);
        FriendshipCode = FriendshipServiceAccess.GetFriendshipCodeFromManufacturerData(device.ManufactureData);
    }

    /// <param name="kind"><see cref="FigureType.Unknown"/> if the friend has never been seen.</param>
    public void ShowMissingFriend(FigureType kind) => shade.Sprite = FigureImageSelector.Silhouette(kind);

    /// <summary>Does nothing if the friend is already shown: it may be reported repeatedly.</summary>
    public void RevealFriend(IZEKODevice device)
    {
        if (Friend == device.DeviceID) return;
        HideFriend();
        Friend = device.DeviceID;
        friendImageSelector.SetFigureSprite(OutfitValue.NormalOutfit, device.GetFigureType());
        friendImageSelector.Get<Picture>()!.Tint = Color.White.WithOpacity(0); // it appears as the silhouette fades
        switchIconsAnimationController.Play();
    }

    /// <summary>The silhouette takes the friend's place again.</summary>
    public void HideFriend()
    {
        Friend = null;
        switchIconsAnimationController.KillAndRewind();
    }

    protected override string FormatTitle(string localizedFigureLabel) => localizedFigureLabel + " + 1";
}
