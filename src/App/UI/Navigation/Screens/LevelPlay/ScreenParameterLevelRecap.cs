/*
 * Carries the play's context and the way the level ended to the recap screen, fixed once made.
 */
using App.Play;

namespace App.UI.Navigation.Screens.LevelPlay;

public sealed class ScreenParameterLevelRecap(PlayLoopContext playLoopContext, LevelPlayCompletionType levelPlayCompletionType)
    : ScreenParameter
{
    public PlayLoopContext PlayLoopContext { get; } = playLoopContext;
    public LevelPlayCompletionType LevelPlayCompletionType { get; } = levelPlayCompletionType;
}
