using App.Toys;
using App.Utility;

namespace App.Figures.Connecting.Screens;

/// <summary>Explains in the user's language why a figure cannot stay connected, and what to do about it.</summary>
internal static class FriendshipTexts
{
    /// <param name="friend"><see cref="FigureType.Unknown"/> if the missing friend has never been seen.</param>
    /// <param name="figure">The one that is there. A friend of the same kind is not named, because this one is switched on already.</param>
    public static string SwitchOn(FigureType friend, FigureType figure) => friend == FigureType.Unknown || friend == figure
        ? "MOSK_UI/Switch On Friend".Localize()
        : "MOSK_UI/Switch On Figure".LocalizeAndReplacePlaceholders(FigureLabelGetter.GetFigureLabels(friend).Name.Localize());

    /// <summary>Returns null if the friendship is not the reason.</summary>
    public static string? Title(FriendshipTrouble trouble, FigureType friend, FigureType figure) =>
        trouble == FriendshipTrouble.FriendIsMissing ? SwitchOn(friend, figure) : Localize(trouble, "");

    /// <inheritdoc cref="Title"/>
    public static string? Body(FriendshipTrouble trouble) => Localize(trouble, " Body");

    private static string? Localize(FriendshipTrouble trouble, string part) => trouble switch
    {
        FriendshipTrouble.FriendIsMissing => "MOSK_UI/Friend Is Missing" + part,
        FriendshipTrouble.AreNotFriends => "MOSK_UI/Are Not Friends" + part,
        FriendshipTrouble.HaveNotMet => "MOSK_UI/Have Not Met" + part,
        FriendshipTrouble.TwoAreConnected => "MOSK_UI/Two Are Connected" + part,
        _ => null,
    } is { } term ? term.Localize() : null;
}
