using System.Globalization;
using App;
using Engine.Controls;
using Engine.Time;

namespace Journeys.Walks;

/// <summary>Takes steps at random, and afterwards the obvious ones, which must lead to where a child wants to be.</summary>
internal abstract class WalkChild(Walk walk)
{
    /// <summary>Stands for the button that a page recommends.</summary>
    protected const string MainButton = "(main)";

    /// <summary>The seconds in which something that is obvious must be reached.</summary>
    private const double Patience = 180, LongestUpdate = 300;

    private UiScreenType screen;
    private int presses;

    /// <summary>The seconds after a step at random.</summary>
    public virtual double LongestPause => 3;

    protected static UiScreenType Screen => Walk.Screen;
    protected static bool IsHome => Screen == UiScreenType.FieldUi && !Journey.IsChangingScreen && !Dialog.IsOpen;

    /// <summary>Chooses the next step from what is possible now.</summary>
    public abstract string Choose(Random random);

    public abstract void DoTheObvious();

    /// <summary>Only grown-ups delete what another child has made: who wants to go on keeps it.</summary>
    public void PressHomeward() => Press("Card/Home", "/Back", "/Close", "Intro/Start", "DeleteDeny", MainButton);

    /// <summary>Acts once a second until the condition holds.</summary>
    protected bool Reach(string what, Func<bool> condition, Action act)
    {
        for (var left = Patience; !condition();)
        {
            if (left < 0)
            {
                var buttons = string.Join(", ", Pressable.All().Select(static button => button.Name));
                walk.Truth.Find($"Not reached: {what}, but {Screen}", buttons);
                return false;
            }
            var before = Clock.Now;
            act();
            walk.Wait(1);
            left -= (Clock.Now - before) * (Screen == UiScreenType.DeviceFlashing ? Patience / LongestUpdate : 1);
        }
        return true;
    }

    protected bool GoHome() => Reach("home", static () => IsHome, PressHomeward);

    /// <summary>Presses the first of these that is there; if that has not helped for several times, or none is there, any button.</summary>
    protected void Press(params IEnumerable<string> wishes)
    {
        if (Screen != screen) (screen, presses) = (Screen, 0);
        var buttons = Pressable.All();
        if (buttons.Count == 0) return;
        var choice = wishes.Select(wish => buttons.Find(button => wish == MainButton ? button.IsMain
            : button.Name.EndsWith(wish, StringComparison.Ordinal))).FirstOrDefault(static button => button is not null);
        if (choice is null || presses % 4 == 3) choice = buttons[presses / 4 % buttons.Count];
        presses++;
        walk.Note($"[{choice.Name}]");
        walk.Tap(choice.Name);
    }

    /// <summary>Mostly some seconds, sometimes a minute.</summary>
    protected static string WaitAWhile(Random random) => $"wait {Short(random.NextDouble() * Any(random, [60, 15, 4, 4]))}";

    protected static string TapAny(Random random, IReadOnlyList<string> buttons) => buttons.Count == 0
        ? $"wait {Short(random.NextDouble() * 4)}"
        : $"{(random.Next(12) == 0 ? "tap-twice" : "tap")} {Any(random, buttons)}";

    protected static T Any<T>(Random random, IReadOnlyList<T> all) => all[random.Next(all.Count)];
    protected static string Short(double number) => number.ToString("0.00", CultureInfo.InvariantCulture);
}
