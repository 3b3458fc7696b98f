using App.UI.EllipsisMenu;
using App.Utility;
using App.Utility.Texts;
using Engine;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using static App.UI.EllipsisMenu.Menu;

namespace App.Tests.UI;

public sealed class EllipsisMenuTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Menu menu = Templates.Copy<Menu>(Canvas.New("Canvas").Object);
    private readonly List<string> done = [];

    public void Dispose() => run.Dispose();

    private void Add(string text, ButtonState state = ButtonState.Enabled) =>
        menu.AddButton(new MenuItemPresetNotLocalized(null, text, PresetColor.Red), () => done.Add(text), state);

    private IEnumerable<string> Shown => menu.Content.Children.ToArray().Select(child => child.Get<MenuItem>()?.TextComponent.Text ?? "—");

    private MenuItem Item(int index) => menu.Content.Children[index].Get<MenuItem>()!;

    [Fact]
    public void Separators_appear_only_between_visible_items()
    {
        menu.ClearMenu();
        Assert.False(menu.ButtonHolder.Active);
        menu.EndGroup();
        Add("hidden", ButtonState.Hidden);
        Assert.True(menu.IsMenuEmpty);
        Add("a");
        Add("b");
        menu.EndGroup();
        Add("hidden", ButtonState.Hidden);
        Add("c", ButtonState.Disabled);
        menu.EndGroup();
        Assert.Equal(["a", "b", "—", "c"], Shown);
        Assert.True(menu.ButtonHolder.Active);
        Assert.Equal((ColorLibrary.DarkRed, menu.ColorDisabled), (Item(0).TextComponent.Tint, Item(3).TextComponent.Tint));
        Assert.Throws<ArgumentOutOfRangeException>(() => Add("d", (ButtonState)7));

        // The menu is rebuilt twice within one frame.
        for (var i = 0; i < 2; i++)
        {
            menu.ClearMenu();
            Add("new");
        }
        HandClock.Advance(0.1);
        Assert.Equal(["new"], Shown);
    }

    [Fact]
    public void Items_follow_the_language_while_the_menu_stays()
    {
        LocalizationManagerFacade.Use(new(["en_GB", "de_DE"]));
        menu.AddButton(new MenuItemPreset(null, "MOSK_UI/Cancel", PresetColor.Black), static () => { }, ButtonState.Enabled);
        Assert.Equal(["Cancel"], Shown);
        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        menu.Open(instant: true);
        HandClock.Advance(0.1);
        Assert.Equal(["Abbrechen"], Shown);
    }

    [Fact]
    public void A_tap_on_an_item_closes_the_menu_and_then_acts()
    {
        Add("a");
        Add("b", ButtonState.Disabled);
        var list = menu.AnimatorOpen.MenuItemsContainerTransform;
        HandClock.Advance(0.1);
        Assert.False(list.Object.Active);

        Hand.Tap(menu.ButtonEllipsis.Rect);
        HandClock.Advance(0.5);
        Assert.Equal((true, 2 * 56 + 16), (menu.IsOpen, list.Height));

        Hand.Press(Hand.Middle(Item(1).Rect));
        HandClock.Advance(0.2);
        Assert.Equal(1, Item(1).Content.Place.LocalScale.X);
        Hand.Release(Hand.Middle(Item(1).Rect));
        HandClock.Advance(0.1);
        Assert.True(menu.IsOpen);
        Assert.Empty(done);

        Hand.Press(Hand.Middle(Item(0).Rect));
        HandClock.Advance(0.2);
        Assert.Equal(0.9f, Item(0).Content.Place.LocalScale.X, 3);
        Hand.Release(Hand.Middle(Item(0).Rect));
        HandClock.Advance(0.05);
        Hand.Tap(Item(0).Rect); // twice, as children do
        HandClock.Advance(0.5);
        Assert.Equal(["a"], done);
        Assert.Equal((false, false), (menu.IsOpen, list.Object.Active));
    }

    [Fact]
    public void Repeated_taps_on_the_dots_leave_the_menu_intact()
    {
        Add("a");
        var list = menu.AnimatorOpen.MenuItemsContainerTransform;
        HandClock.Advance(0.1);
        for (var tap = 0; tap < 7; tap++) Hand.Tap(menu.ButtonEllipsis.Rect);
        HandClock.Advance(0.5);
        Assert.Equal((true, true, 56 + 16, 1), (menu.IsOpen, list.Object.Active, list.Height, Item(0).TextComponent.Tint.A));

        Hand.Tap(new System.Numerics.Vector2(40, 40)); // outside the menu
        HandClock.Advance(0.5);
        Assert.False(list.Object.Active);

        menu.Open(instant: true);
        menu.Prepare(); // as its screen does when it is shown again
        Hand.Tap(menu.ButtonEllipsis.Rect);
        HandClock.Advance(0.5);
        Assert.True(list.Object.Active);
    }
}
