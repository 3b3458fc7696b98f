using App.Toys.Levels;
using App.Utility;
using App.Utility.Texts;
using Engine.Maths;
using ServiceSdk.Localization;

namespace App.Play.Recap;

/// <summary>A rule of a special start, as a picture with a few signs or a number of seconds.</summary>
internal readonly record struct RuleCard(string Sprite, string Signs = "", int Seconds = 0)
{
    public string Text => Seconds > 0 ? LocalizationManagerFacade.CurrentLocale.WriteSeconds(Seconds) : Signs;
}

/// <summary>The look of a start portal in the recap, and the rules of its levels.</summary>
/// <param name="RuleCards">In reverse order of appearance.</param>
/// <param name="TimerColor">The colour behind the time.</param>
/// <param name="DisableCoinSummary">Whether only the time is shown, and no coins.</param>
internal sealed record StartPortalConfig(PlayPortalType PortalType, string PortalBack, IReadOnlyList<RuleCard> RuleCards, Color TimerColor,
    bool DisableCoinSummary = false)
{
    private static readonly StartPortalConfig[] all =
    [
        new(PlayPortalType.RodivEvev, "recap-portal-back", [], ColorLibrary.White),
        new(PlayPortalType.YellowPortal, "recap-portal-yellow-back", [new("icons/clock", Seconds: 30), new("pictures/coin", "+ + +")],
            Color.Hex("FFE9A8")),
        new(PlayPortalType.SpeedRun, "recap-portal-speed-back", [new("RaceFinish", "1"), new("icons/clock", "> > >")], Color.Hex("FFD0CA"),
            DisableCoinSummary: true),
        new(PlayPortalType.Cannon, "recap-portal-cannon-back", [new("ItemsStar"), new("pictures/coin", "+ + +")], ColorLibrary.White),
        new(PlayPortalType.Duskhall, "recap-portal-duskhall-back", [new("vumble-looks"), new("pictures/coin", "+ + +")],
            Color.Hex("E9DFF9")),
        new(PlayPortalType.LirraFort, "recap-portal-fort-back", [new("RaceCrown"), new("pictures/coin", "+ + +")], Color.Hex("DDF2E2")),
    ];

    public static StartPortalConfig Of(PlayPortalType portal) => Array.Find(all, config => config.PortalType == portal) ?? all[0];
}
