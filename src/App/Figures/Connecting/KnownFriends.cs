using App.Toys;
using DeviceSdk.Devices;
using Engine.Storage;

namespace App.Figures.Connecting;

/// <summary>
/// Remembers which kinds of figures are friends. Figures advertise only the code that they share, so the missing figure of a pair can
/// be named only if both have been seen together, or if they are sold as friends.
/// </summary>
public sealed class KnownFriends(IConnectionStateManager connections)
{
    /// <summary>The code with which Varno and Lirra leave the factory.</summary>
    private const short VarnoAndLirra = 0x2103;

    /// <summary>Returns the kind of figure that the device's friend is, or <see cref="FigureType.Unknown"/> if it is not known.</summary>
    public FigureType FriendOf(IZEKODevice device)
    {
        var figure = device.GetFigureType();
        var code = device.FriendshipCode;
        var pair = SavedValues.Text(KeyOf(code)).Split(' ');
        if (pair is not [var one, var other] || !Enum.TryParse(one, out FigureType first) || !Enum.TryParse(other, out FigureType second))
        {
            if (code != VarnoAndLirra) return FigureType.Unknown;
            (first, second) = (FigureType.Varno, FigureType.Lirra);
        }
        // A third figure may have taken the code since.
        var friend = figure == first ? second : figure == second ? first : FigureType.Unknown;
        return connections.KnownDevices.Any(IsAnother) ? FigureType.Unknown : friend;

        // One of that kind is switched on: whoever is missing is not the one that the user would think of.
        bool IsAnother(IZEKODevice near) => near.State == DeviceState.DisconnectedAdvertising && near.GetFigureType() == friend
            && near.DeviceID != device.DeviceID && !near.IsFriendOf(device);
    }

    public void Remember(FigureType one, FigureType other, short code)
    {
        if (code != FriendshipServiceAccess.NoFriendshipCode) SavedValues.Set(KeyOf(code), $"{one} {other}");
    }

    private static string KeyOf(short code) => "FigureFriends/" + FriendshipServiceAccess.FormatFriendshipCode(code);
}
