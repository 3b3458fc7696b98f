namespace App.Play;

/// <summary>Detects that a figure has counted all coins of a level, which is the case when it reports the same score again.</summary>
internal sealed class FinalCoinScoreController
{
    /// <summary>Null until the figure has reported a score.</summary>
    public int? Last { get; private set; }

    public bool IsFinal(int score) => score == Last;
    public void UpdateLastScoreForFigure(int score) => Last = score;
}
