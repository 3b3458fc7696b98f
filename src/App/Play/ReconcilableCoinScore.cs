namespace App.Play;

/// <summary>Whether the app and a figure have counted the same coins in a level.</summary>
public enum CoinScoreReconciliation { AppIsBehind = 0, FigureIsBehind = 1, InSync = 2 }

/// <summary>The score that counts, and how far apart the two were.</summary>
public sealed class ReconcilableCoinScore(int coinScore, CoinScoreReconciliation reconciliationType, int appVsFigureDifference)
{
    public ReconcilableCoinScore(int coinScore) : this(coinScore, CoinScoreReconciliation.InSync, 0)
    {
    }

    public int CoinScore { get; } = coinScore;
    public CoinScoreReconciliation ReconciliationType { get; } = reconciliationType;

    /// <summary>Never negative.</summary>
    public int AppVsFigureDifference { get; } = appVsFigureDifference;

    /// <summary>The larger one counts; without the figure's own score it is the app's.</summary>
    public static ReconcilableCoinScore Of(int counted, int? reported) => reported switch
    {
        { } figure when counted < figure => new(figure, CoinScoreReconciliation.AppIsBehind, figure - counted),
        { } figure when counted > figure => new(counted, CoinScoreReconciliation.FigureIsBehind, counted - figure),
        _ => new(counted),
    };
}
