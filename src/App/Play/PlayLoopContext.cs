using App.Toys.Levels;
using App.UI.Navigation.Screens;

namespace App.Play;

public enum CreationType { Regular = 0, Training = 1, Starter = 2, WeeklyChallenge = 3 }

/// <summary>The place from which a recap was opened.</summary>
public enum RecapOrigin { LevelPlay = 0, SavedCreation = 1, EditableCreation = 2 }

/// <summary>The weekly challenge to which a level belongs.</summary>
public sealed record ContextChallengeData(string Id, string Title);

/// <summary>The context of a level, which is passed from screen to screen until the level is saved.</summary>
/// <param name="PostGameLoopTargetScreen">The screen that is opened at the end.</param>
/// <param name="GameModeActiveHex">The game mode's code; 0 for none.</param>
public readonly record struct PlayLoopContext(
    UiScreenType PostGameLoopTargetScreen, int CreationUid = -1, bool IsPlayFromCreation = false,
    CreationType CreationType = CreationType.Regular,
    int GameModeActiveHex = 0, PlayPortalType PlayPortalType = PlayPortalType.RodivEvev, RecapOrigin RecapOrigin = RecapOrigin.LevelPlay,
    ContextChallengeData? ChallengeData = null, Action? OnComplete = null, ScreenParameter? BackParams = null, bool IsRace = false);
