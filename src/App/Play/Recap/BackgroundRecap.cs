using App.Play.Levels;
using App.Toys.Levels;
using Engine.Objects;

namespace App.Play.Recap;

/// <summary>The background of the recap; after a race, the colours of the figures that took part.</summary>
internal sealed class BackgroundRecap : Component
{
    [field: Designed] public SceneObject DefaultBackground { get; set; } = null!;
    [field: Designed] public LevelPlayBackground RaceBackground { get; set; } = null!;
    [field: Designed] public LevelPlayBackground RaceBackgroundMultiplayer { get; set; } = null!;
    [field: Designed] public SceneObject RaceBorder { get; set; } = null!;

    public void ChangeBackground(bool isRace, LevelPlayGameEventCollection record)
    {
        DefaultBackground.Active = !isRace;
        RaceBorder.Active = isRace && record.IsMultiplayer;
        RaceBackground.SetFigure(isRace ? record.FigureLevelPlayEvents.FirstOrDefault()?.FigureModel : null);
        RaceBackgroundMultiplayer.SetFigure(isRace && record.IsMultiplayer ? record.FigureLevelPlayEvents[^1].FigureModel : null);
        foreach (var ground in (LevelPlayBackground[])[RaceBackground, RaceBackgroundMultiplayer])
            ground.Move(isRace: true, LevelPlayBackground.Calm);
    }
}
