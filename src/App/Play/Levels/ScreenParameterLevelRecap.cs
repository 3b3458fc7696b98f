using App.Counts;
using App.UI.Navigation.Screens;

namespace App.Play.Levels;

public sealed class ScreenParameterLevelRecap(PlayLoopContext playLoopContext, LevelPlayCompletionType levelPlayCompletionType)
    : ScreenParameter
{
    public PlayLoopContext PlayLoopContext { get; } = playLoopContext;
    public LevelPlayCompletionType LevelPlayCompletionType { get; } = levelPlayCompletionType;
}
