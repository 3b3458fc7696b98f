using App.UI.Navigation;
using App.UI.Navigation.Screens;

namespace App.Play;

public enum CreationType { Regular = 0, Training = 1, Starter = 2, WeeklyChallenge = 3 }

/// <summary>Where a recap was opened from.</summary>
public enum RecapOrigin { LevelPlay = 0, SavedCreation = 1, EditableCreation = 2 }

/// <summary>The weekly challenge that a play belongs to.</summary>
public sealed record ContextChallengeData(string Id, string Title);

/// <summary>What a play is about; it goes from screen to screen, from the start to what is kept of it.</summary>
/// <param name="PostGameLoopTargetScreen">Where it all ends.</param>
/// <param name="GameModeActiveHex">0 for none.</param>
public readonly record struct PlayLoopContext(
    UiScreenType PostGameLoopTargetScreen, int CreationUid = -1, bool IsPlayFromCreation = false, CreationType CreationType = CreationType.Regular,
    int GameModeActiveHex = 0, PlayPortalType PlayPortalType = PlayPortalType.RodivEvev, RecapOrigin RecapOrigin = RecapOrigin.LevelPlay,
    ContextChallengeData? ChallengeData = null, Action? OnComplete = null, ScreenParameter? BackParams = null, bool IsRace = false);
