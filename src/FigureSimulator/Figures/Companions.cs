using Engine.Time;

namespace FigureSimulator.Figures;

/// <summary>
/// What happens among figures without the app: two become friends, friends find each other, and the one with the most coins wears the
/// crown.
/// </summary>
public sealed class Companions : IDisposable
{
    private readonly IReadOnlyList<Figure> figures;
    private readonly IDisposable eachFrame;

    internal Companions(IReadOnlyList<Figure> figures)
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

    /// <summary>Returns null for a figure without friends, and for one whose friend is not among these figures.</summary>
    public Figure? FriendOf(Figure figure) => FriendsOf(figure).FirstOrDefault();

    /// <summary>Makes both figures friends; each leaves its former friend.</summary>
    public void Befriend(Figure one, Figure other)
    {
        if (FriendOf(one) == other) return;
        Part(one);
        Part(other);
        var code = CodeOf(one, other);
        Take(one, code);
        Take(other, code);
        one.Friendship.Meet(other.Type);
        other.Friendship.Meet(one.Type);
    }

    /// <summary>Gives the figure a friend that is not among these figures.</summary>
    public void BefriendAbsent(Figure figure)
    {
        Part(figure);
        Take(figure, (short)(0x4B01 + figures.Index().First(each => each.Item == figure).Index));
    }

    /// <summary>Ends the figure's friendship. A friend that is left alone is free too.</summary>
    public void Part(Figure figure)
    {
        Figure[] left = [.. FriendsOf(figure)];
        Take(figure, Friendship.NoCode);
        if (left is [var alone]) Take(alone, Friendship.NoCode);
    }

    internal void ForgetLonelyCodes()
    {
        foreach (var figure in figures) ForgetLonelyCode(figure);
    }

    /// <summary>
    /// Each pair has a number of its own, in the order 1+2, 1+3, 2+3, 1+4 and so on. A pair that meets again thus has the same code as
    /// before, by which the app recognises it.
    /// </summary>
    private short CodeOf(Figure one, Figure other)
    {
        int[] places = [.. figures.Index().Where(each => each.Item == one || each.Item == other).Select(static each => each.Index + 1)];
        return (short)(0x2100 + (places[1] - 1) * (places[1] - 2) / 2 + places[0]);
    }

    /// <summary>Also ends the figure's connection, because the app admitted it with its former code.</summary>
    private static void Take(Figure figure, short code)
    {
        if (figure.FriendshipCode == code) return;
        figure.Friendship.Take(code);
        figure.HangUp();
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
        foreach (var figure in figures)
            figure.Friendship.Follow(figure.IsHeard ? FriendsOf(figure).FirstOrDefault(static friend => friend.IsHeard)?.Type : null);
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
