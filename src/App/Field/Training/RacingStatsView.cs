using System.Globalization;
using App.Data.UserData;
using Engine.Controls;
using Engine.Objects;

namespace App.Field.Training;

/// <summary>The coins of the last race and of the best one.</summary>
public sealed class RacingStatsView : Component
{
    private RaceRoom races = null!;

    [field: Designed] public Label LastRaceScoreText { get; set; } = null!;
    [field: Designed] public Label BestRaceScoreText { get; set; } = null!;

    public void InjectDependencies(RaceRoom races) => this.races = races;

    public void UpdateRacingStats(RacingStats stats)
    {
        LastRaceScoreText.Text = stats.LastRaceCoins.ToString(CultureInfo.InvariantCulture);
        BestRaceScoreText.Text = stats.BestRaceCoins.ToString(CultureInfo.InvariantCulture);
    }

    protected override void Enabled()
    {
        UpdateRacingStats(races.GetRacingStats());
        races.OnRacingStatsChanged += UpdateRacingStats;
    }

    protected override void Disabled() => races.OnRacingStatsChanged -= UpdateRacingStats;
}
