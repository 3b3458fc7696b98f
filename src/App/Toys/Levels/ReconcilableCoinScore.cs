namespace App.Toys.Levels;

/// <summary>The result of comparing the app's score with the figure's.</summary>
public enum CoinScoreReconciliation { AppIsBehind = 0, FigureIsBehind = 1, InSync = 2 }

/// <summary>The valid score of a level, and the difference between the app's score and the figure's.</summary>
public sealed class ReconcilableCoinScore(int coinScore, CoinScoreReconciliation reconciliationType, int appVsFigureDifference)
{
    public ReconcilableCoinScore(int coinScore) : this(coinScore, CoinScoreReconciliation.InSync, 0)
    {
    }

    public int CoinScore { get; } = coinScore;
    public CoinScoreReconciliation ReconciliationType { get; } = reconciliationType;

    /// <summary>Never negative.</summary>
    public int AppVsFigureDifference { get; } = appVsFigureDifference;

    /// <summary>Uses the higher score, or the app's if the figure has not reported one.</summary>
    public static ReconcilableCoinScore Of(int counted, int? reported) => reported switch
    {
        { } figure when counted < figure => new(figure, CoinScoreReconciliation.AppIsBehind, figure - counted),
        { } figure when counted > figure => new(counted, CoinScoreReconciliation.FigureIsBehind, counted - figure),
        _ => new(counted),
    };
}
