using Engine.Time;

namespace FigureSimulator.Figures;

/// <summary>What happens among figures without the app: friends find each other, and the one with the most coins wears the crown.</summary>
internal sealed class Companions : IDisposable
{
    private readonly IReadOnlyList<Figure> figures;
    private readonly IDisposable eachFrame;

    public Companions(IReadOnlyList<Figure> figures)
    {
        this.figures = figures;
        eachFrame = Loop.Every(Phase.Routines, EachFrame);
        foreach (var figure in figures)
        {
            figure.LinkEnded += () => ForgetLonelyCode(figure);
            figure.CalledToRace += () =>
            {
                foreach (var friend in FriendsOf(figure)) friend.JoinRace();
            };
            figure.Friendship.RelaysSeek += () =>
            {
                foreach (var friend in FriendsOf(figure)) friend.Friendship.StartSeeking();
            };
        }
    }

    public void Dispose() => eachFrame.Dispose();

    public void ForgetLonelyCodes()
    {
        foreach (var figure in figures) ForgetLonelyCode(figure);
    }

    private void ForgetLonelyCode(Figure figure) => figure.Friendship.ForgetLonelyCode(isShared: FriendsOf(figure).Any());

    private IEnumerable<Figure> FriendsOf(Figure figure) => figure.FriendshipCode == Friendship.NoCode
        ? []
        : figures.Where(other => other != figure && other.FriendshipCode == figure.FriendshipCode);

    private void EachFrame()
    {
        foreach (var figure in figures)
            if (IsSeeking(figure) && FriendsOf(figure).FirstOrDefault(IsSeeking) is { } friend)
            {
                figure.Friendship.Meet(friend.Type);
                friend.Friendship.Meet(figure.Type);
            }
        PassCrown();

        static bool IsSeeking(Figure figure) => figure.IsOn && figure.Friendship.IsSeeking;
    }

    private void PassCrown()
    {
        Figure? first = null;
        var players = 0;
        foreach (var figure in figures)
        {
            if (!figure.IsInLevel) continue;
            players++;
            // With equal numbers of coins, the figure with the crown keeps it.
            if (first is null || figure.Coins > first.Coins || figure.Coins == first.Coins && figure.HasCrown) first = figure;
        }
        if (players < 2 || first!.Coins == 0) first = null;
        foreach (var figure in figures) (figure.HasCrown, figure.HasCompany) = (figure == first, players > 1);
    }
}
