using App.Toys;
using DeviceSdk.Devices;
using Engine.Storage;

namespace App.Figures.Connecting;

/// <summary>
/// Remembers which kinds of figures are friends. Figures advertise only the code that they share, so the missing figure of a pair can
/// be named only if both have been seen together, or if they are sold as friends.
/// </summary>
public sealed class KnownFriends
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
        if (figure == first) return second;
        return figure == second ? first : FigureType.Unknown; // a third figure has taken the code since
    }

    public void Remember(FigureType one, FigureType other, short code)
    {
        if (code != FriendshipServiceAccess.NoFriendshipCode) SavedValues.Set(KeyOf(code), $"{one} {other}");
    }

    private static string KeyOf(short code) => "FigureFriends/" + FriendshipServiceAccess.FormatFriendshipCode(code);
}
