using App.Configuration;
using App.Data;
using App.Field.Catalogue;
using App.Sets.Links;
using App.UI.EllipsisMenu;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI.Navigation;

public sealed class ScreenChangeTests
{
    [Fact]
    public void A_change_calls_both_screens_in_order()
    {
        using var frame = Frame.AtHome();
        using var changing = NavigationEventBus.OnScreenChanging.Subscribe(type => frame.Calls.Add($"changing {type}"));
        using var changed = NavigationEventBus.OnScreenChanged.Subscribe(type => frame.Calls.Add($"changed {type}"));

        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.Community));
        frame.Settle();
        Assert.Equal(
            "changing Community, Community.set, FieldUi.out, FieldUi.clean, FieldUi.left, Community.prepare, Community.audio, "
            + "Community.first, Community.in, "
                + "FieldUi.hidden, Community.there, bar's screen there, changed Community", string.Join(", ", frame.Calls));
        Assert.Equal(("Community", "Community", "MainNavigationBar"), (frame.History, frame.Visible, frame.Bars));

        frame.Calls.Clear();
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.DeviceRoster, TransitionConfigType.None,
            TransitionConfigType.None));
        frame.Settle();
        Assert.Equal(
            "changing DeviceRoster, DeviceRoster.set, Community.out, Community.left, DeviceRoster.first, DeviceRoster.in, "
            + "DeviceRoster.there, changed DeviceRoster",
            string.Join(", ", frame.Calls));
        Assert.Equal("MainNavigationBar", frame.Bars); // a change without transitions leaves the bars
    }

    [Fact]
    public void Refused_changes_leave_the_history_and_the_screens_as_they_were()
    {
        using var frame = Frame.AtHome();
        Assert.False(frame.Controller.RequestChangeScreen(UiScreenType.FieldUi));
        // no previous screen
        Assert.False(frame.Controller.RequestPreviousScreen(TransitionConfigType.None, TransitionConfigType.None, null, false));
        frame.Controller.GoToMainScreen();
        Assert.False(frame.Controller.RequestChangeScreen((UiScreenType)999)); // no such screen exists
        Assert.False(frame.Controller.RequestChangeScreen<TestScreen.Parameters>(UiScreenType.Community, UiScreenType.PlayCenter,
            TransitionConfigType.None, TransitionConfigType.None, null));
        frame.Controller.IsFieldActive = true;
        frame.Model.SetFieldInputBlock(true);
        Assert.False(frame.Controller.RequestChangeScreen(UiScreenType.Community));
        frame.Model.SetFieldInputBlock(false);
        Assert.Equal(("FieldUi", "FieldUi"), (frame.History, frame.Visible));

        frame.Go(UiScreenType.TrainingGroup);
        frame.Go(UiScreenType.Popup);
        frame.Go(UiScreenType.VideoContent);
        frame.Go(UiScreenType.Popup);
        Assert.False(frame.Controller.RequestChangeScreen(UiScreenType.Popup));
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.DeviceRoster));
        var before = frame.History;
        frame.Calls.Clear();
        Assert.False(frame.Controller.RequestChangeScreen(UiScreenType.Community));
        Assert.False(frame.Controller.RequestPreviousScreen(TransitionConfigType.None, TransitionConfigType.None, null, false));
        frame.Controller.GoToMainScreen();
        Assert.Equal(before, frame.History);
        Assert.True(frame[UiScreenType.VideoContent].Object.Active); // still visible behind the popup
    }

    [Fact]
    public void Covered_screens_stay_active_behind_overlays_and_popups()
    {
        using var frame = Frame.AtHome();
        frame.Go(UiScreenType.TrainingGroup);
        Assert.Equal("FieldUi TrainingGroup", frame.Visible);
        Assert.False(frame[UiScreenType.FieldUi].Object.Get<UiGroup>()!.Usable);

        frame.Go(UiScreenType.VideoContent); // of higher priority
        frame.Go(UiScreenType.Popup);
        Assert.Equal("FieldUi TrainingGroup VideoContent Popup", frame.Visible);

        frame.Go(UiScreenType.VideoContent, TransitionConfigType.PopupOut, TransitionConfigType.None);
        Assert.Equal("FieldUi TrainingGroup VideoContent", frame.Visible);
        Assert.True(frame[UiScreenType.VideoContent].Object.Get<UiGroup>()!.Usable);

        frame.Go(UiScreenType.DeviceRoster); // of lower priority: replaces the other overlays
        Assert.Equal("FieldUi DeviceRoster", frame.Visible);

        // The field in the background is left as if the change had started there.
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.PlayCenter));
        HandClock.Advance(0.15);
        Assert.True(frame[UiScreenType.DeviceRoster].Rect.Position2.X > 0);
        Assert.Equal(0, frame[UiScreenType.DeviceRoster].Rect.Position2.Y);
        frame.Settle();
        Assert.Contains("FieldUi.clean", frame.Calls);
        Assert.Equal(("PlayCenter", "PlayCenter"), (frame.History, frame.Visible));
    }

    [Fact]
    public void A_screen_activated_behind_another_shows_when_that_closes_and_goes_with_the_next_main_screen()
    {
        using var frame = Frame.AtHome();
        frame.Go(UiScreenType.DeviceRoster);
        frame.Controller.ActivateViewBehind(UiScreenType.TrainingGroup, null);
        Assert.Equal(("FieldUi TrainingGroup DeviceRoster", "FieldUi TrainingGroup DeviceRoster"), (frame.History, frame.Visible));
        frame.Go(UiScreenType.TrainingGroup, TransitionConfigType.SlideOutToBottom, TransitionConfigType.None);
        Assert.Equal("FieldUi TrainingGroup", frame.Visible);

        frame.Controller.ActivateViewBehind(UiScreenType.Community, null);
        Assert.Equal("FieldUi Community TrainingGroup", frame.Visible);
        frame.Go(UiScreenType.PlayCenter);
        Assert.Equal("PlayCenter", frame.Visible);
    }

    /// <summary>Whatever transitions are requested, they match what lies below.</summary>
    [Theory]
    [InlineData(UiScreenType.DeviceRoster, TransitionConfigType.Default, TransitionConfigType.Default)]
    [InlineData(UiScreenType.DeviceRoster, TransitionConfigType.None, TransitionConfigType.SceneFadeIn)]
    [InlineData(UiScreenType.DeviceRoster, TransitionConfigType.SlideOutToRight, TransitionConfigType.SlideInFromLeft)]
    [InlineData(UiScreenType.VideoContent, TransitionConfigType.SlideOutToBottom, TransitionConfigType.None)]
    [InlineData(UiScreenType.VideoContent, TransitionConfigType.SlideOutToTop, TransitionConfigType.SceneFadeIn)]
    [InlineData(UiScreenType.Intro, TransitionConfigType.None, TransitionConfigType.None)]
    public void No_way_home_is_empty_or_flashes(UiScreenType from, TransitionConfigType leaving, TransitionConfigType arriving)
    {
        using var frame = Frame.AtHome();
        var isCovered = from == UiScreenType.VideoContent; // the field is inactive then
        frame.Go(from, isCovered ? TransitionConfigType.FadeToBlack : TransitionConfigType.Default, TransitionConfigType.FadeFromBlack);
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.FieldUi, leaving, arriving, false));
        var (field, cover) = (frame[UiScreenType.FieldUi], 0f);
        var hasCome = field.Object.ActiveInScene;
        while (frame.Model.IsInTransition())
        {
            HandClock.Advance(HandClock.FrameTime);
            var now = frame.View.FadeLayerImage is { On: true } fade ? fade.Tint.A : 0;
            Assert.InRange(now, cover - 0.5f, cover + 0.5f);
            cover = now;
            Assert.True(cover > 0.99f || frame.View.Object.AllBelow<NavigationScreenBase>().Exists(IsInPlace));
            Assert.True(IsInPlace(field) || !hasCome);
            hasCome |= field.Object.ActiveInScene && IsInPlace(field);
        }

        static bool IsInPlace(NavigationScreenBase screen) => screen.Rect.Position2 == default && screen.Rect.LocalScale.X == 1;
    }

    [Fact]
    public void A_screen_that_was_hidden_below_another_one_is_seen_as_that_leaves()
    {
        using var frame = new Frame();
        frame.PutUsual();
        frame.Put(UiScreenType.ConnectAgain, UiScreenDisplayLayer.Overlay, static screen => screen.ScreenOverlayLayerPriority = 9);
        frame.Open();
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(UiScreenType.FieldUi);
        frame.Go(UiScreenType.DeviceRoster);
        frame.Go(UiScreenType.ConnectAgain);
        var (below, above) = (frame[UiScreenType.DeviceRoster].Object, frame[UiScreenType.ConnectAgain].Object);
        below.Active = false;
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.DeviceRoster, TransitionConfigType.SlideOutToBottom,
            TransitionConfigType.Appear));
        HandClock.Advance(0.1);
        Assert.True(below.ActiveInScene && above.ActiveInScene && above.ChildIndex > below.ChildIndex);
    }

    [Fact]
    public void Back_closes_what_lies_open_over_a_page_before_it_leaves_the_page()
    {
        using var frame = Frame.AtHome();
        frame.Go(UiScreenType.TrainingGroup);
        var page = frame[UiScreenType.TrainingGroup];
        page.OnBack = page.GoBack;
        var (menu, panel) = (Templates.Copy<Menu>(page.Object), Templates.Copy<ContentManager>(page.Object));
        panel.Managed = page.Object.Put<Shape>("Footer").Object;
        menu.AddButton(new MenuItemPresetNotLocalized(null, "Item", PresetColor.Black), static () => { }, Menu.ButtonState.Enabled);

        panel.Open();
        HandClock.Advance(1);
        PressBack();
        Assert.Equal((UiScreenType.TrainingGroup, false), (frame.Controller.CurrentScreenType, panel.Object.Active));
        menu.Open(instant: false);
        HandClock.Advance(1);
        PressBack();
        Assert.Equal((UiScreenType.TrainingGroup, false), (frame.Controller.CurrentScreenType, menu.IsOpen));
        PressBack();
        Assert.Equal(UiScreenType.FieldUi, frame.Controller.CurrentScreenType);

        void PressBack()
        {
            Hand.Strike((int)Key.Escape);
            frame.Settle();
        }
    }

    [Fact]
    public void Going_back_skips_popups_and_screens_that_are_over()
    {
        using var frame = Frame.AtHome();
        var given = new TestScreen.Parameters();
        frame.Go(UiScreenType.TrainingGroup, parameters: given);
        frame.Go(UiScreenType.Popup);
        frame.Go(UiScreenType.DeviceRoster);
        frame[UiScreenType.TrainingGroup].Given = null;

        frame[UiScreenType.DeviceRoster].OnBack = frame[UiScreenType.DeviceRoster].GoBack;
        Hand.Strike((int)Key.Escape);
        Assert.False(frame[UiScreenType.TrainingGroup].Object.Active); // the screen transitions in again
        frame.Settle();
        Assert.Equal(("FieldUi TrainingGroup", "FieldUi TrainingGroup"), (frame.History, frame.Visible));
        Assert.Same(given, frame[UiScreenType.TrainingGroup].Given);

        frame.Go(UiScreenType.Popup);
        frame.Go(UiScreenType.VideoContent);
        frame.Go(UiScreenType.DeviceRoster);
        foreach (var type in (UiScreenType[])[UiScreenType.VideoContent, UiScreenType.TrainingGroup]) frame[type].IsOver = true;
        Assert.Equal(UiScreenType.FieldUi, frame.Controller.WayBack);
        frame[UiScreenType.TrainingGroup].IsOver = false;
        frame[UiScreenType.DeviceRoster].GoBack();
        Assert.True(frame[UiScreenType.TrainingGroup].Object.Active); // as if it had been waiting behind
        frame.Settle();
        Assert.Same(given, frame[UiScreenType.TrainingGroup].Given);
        Assert.Equal(("FieldUi TrainingGroup", "FieldUi TrainingGroup"), (frame.History, frame.Visible));

        frame.Go(UiScreenType.VideoContent);
        frame.Controller.GoToMainScreen();
        Assert.False(frame[UiScreenType.TrainingGroup].Object.Active);
        frame.Settle();
        Assert.Equal(("FieldUi", "FieldUi"), (frame.History, frame.Visible));
    }

    [Fact]
    public void Bars_follow_the_screens_even_with_a_popup_in_between()
    {
        using var frame = Frame.AtHome();
        frame.Go(UiScreenType.Popup);
        Assert.Equal("MainNavigationBar", frame.Bars);
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.DeviceRoster));
        frame.Settle();
        Assert.Equal("", frame.Bars);
        Assert.Equal(1, frame.Calls.Count(call => call == "bar left"));

        frame.Go(UiScreenType.Popup);
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.FieldUi));
        frame.Settle();
        Assert.Equal("MainNavigationBar", frame.Bars);
        Assert.Equal(1, frame.Calls.Count(call => call == "bar in"));

        // A bar comes back if a screen that has it is requested while the bar is leaving.
        frame[UiScreenType.DeviceRoster].OnEnd = () =>
            frame.Controller.RequestChangeScreen(UiScreenType.FieldUi, TransitionConfigType.Default, TransitionConfigType.Appear);
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.DeviceRoster, TransitionConfigType.None,
            TransitionConfigType.Appear));
        frame.Settle();
        Assert.Equal(("FieldUi", "MainNavigationBar"), (frame.History, frame.Bars));
        Assert.Equal(default, frame.View.GetNavigationBarFromType(UiNavigationBarType.MainNavigationBar).Rect.Position2);

        // A popup that opens and closes while the bar is still moving does not disturb the order of the calls.
        frame[UiScreenType.DeviceRoster].OnEnd = null;
        frame.Go(UiScreenType.DeviceRoster);
        foreach (var type in (UiScreenType[])[UiScreenType.FieldUi, UiScreenType.Popup, UiScreenType.DeviceRoster])
        {
            Assert.True(frame.Controller.RequestChangeScreen(type, TransitionConfigType.None, TransitionConfigType.Appear));
            Assert.True(HandClock.AdvanceUntil(() => !frame.Model.IsInTransition(), 0.25));
        }
        frame.Settle();
        Assert.Equal(["bar in", "bar there", "bar out", "bar left"],
            frame.Calls.Where(call => call.StartsWith("bar ", StringComparison.Ordinal)));
    }

    [Fact]
    public void A_change_waits_for_the_tasks_of_both_screens_and_completes_despite_exceptions()
    {
        using var frame = Frame.AtHome();
        var (field, community) = (frame[UiScreenType.FieldUi], frame[UiScreenType.Community]);
        var (cleaning, preparing) = (new TaskCompletionSource(), new TaskCompletionSource());
        (field.CleanUp, community.Preparation) = (cleaning.Task, preparing.Task);
        community.OnEnd = () => throw new InvalidOperationException("broken screen");
        using var broken = NavigationEventBus.OnScreenChanged.Subscribe(_ => throw new InvalidOperationException("broken listener"));

        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.Community));
        HandClock.Advance(2);
        Assert.DoesNotContain("FieldUi.left", frame.Calls);
        cleaning.SetResult();
        HandClock.Advance(2);
        Assert.Contains("FieldUi.left", frame.Calls);
        Assert.False(community.Object.Active);
        preparing.SetException(new IOException("no network"));
        frame.Settle();
        Assert.Equal(2, LoggedErrors.Take().Length);
        Assert.Equal(("Community", "Community"), (frame.History, frame.Visible));
    }

    [Theory]
    [InlineData(AppStoreType.Huawei, false, UiScreenType.AppStartPolicy)]
    [InlineData(AppStoreType.GooglePlay, false, UiScreenType.Intro)]
    [InlineData(AppStoreType.GooglePlay, true, UiScreenType.DeepLinkIntro)]
    public void Screens_are_made_over_several_frames_and_the_right_one_opens(AppStoreType store, bool byLink, UiScreenType first)
    {
        using var frame = new Frame().PutUsual();
        frame.Links.DeepLinkActivated = byLink;
        frame.Open(store);
        var (progress, most) = (0f, 0);
        while (frame.View.LoadingProgress < 1)
        {
            var made = frame.View.Object.AllBelow<TestScreen>(Inactive.Include).Count;
            HandClock.Advance(HandClock.FrameTime);
            most = Math.Max(most, frame.View.Object.AllBelow<TestScreen>(Inactive.Include).Count - made);
            Assert.True(frame.View.LoadingProgress >= progress);
            progress = frame.View.LoadingProgress;
        }
        Assert.Equal(1, most);
        Assert.Equal(first, frame.Controller.CurrentScreenType);
        Assert.False(frame.View.LoadingComplete);
        frame.Settle();
        Assert.True(frame.View.LoadingComplete && frame.Links.AppAlreadyRunning);
    }

    [Fact]
    public void A_link_to_a_training_page_works_from_another_training_page_and_during_a_change()
    {
        using var frame = Frame.AtHome();
        frame.Go(UiScreenType.TrainingGroup);
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.Popup));
        frame.Settle();
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.TrainingGroup, TransitionConfigType.PopupOut,
            TransitionConfigType.None));
        HandClock.Advance(0.05);
        frame.Links.Open(UrlContentType.BuildingInstructions, "81201");
        frame.Links.Open(UrlContentType.BuildingInstructions, "81202"); // the later link wins
        frame.Calls.Clear();
        Assert.True(HandClock.AdvanceUntil(() =>
            frame.Calls.Contains("TrainingGroup.there") && frame.Calls.Contains("DeepLinkIntro.there")));
        frame.Settle();
        Assert.Equal(2, frame.Calls.Count(call => call == "TrainingGroup.there"));
        Assert.IsType<ContentIdDeepLink>(Assert.IsType<ScreenParameterTrainingGroup>(frame.Model.CurrentParameters).ContentId);
        Assert.Equal("FieldUi DeepLinkIntro TrainingGroup", frame.History);

        frame.Links.Open(UrlContentType.FigureUpdate, "");
        frame.Settle();
        Assert.Equal("FieldUi DeepLinkIntro TrainingGroup DeviceRoster", frame.History);
    }

    [Theory]
    [InlineData(UiScreenType.DeviceFlashing, UrlContentType.BuildingInstructions, UiScreenType.TrainingGroup)]
    [InlineData(UiScreenType.DeviceFlashing, UrlContentType.FigureUpdate, UiScreenType.DeviceRoster)]
    [InlineData(UiScreenType.AppStartPolicy, UrlContentType.BuildingInstructions, UiScreenType.TrainingGroup)]
    public void A_link_waits_until_the_update_or_the_policy_is_left(UiScreenType screen, UrlContentType type, UiScreenType target)
    {
        using var frame = new Frame().PutUsual();
        frame.Put(UiScreenType.DeviceFlashing, UiScreenDisplayLayer.Overlay);
        frame.Open();
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(screen);
        frame.Links.Open(type, "81201");
        HandClock.Advance(5);
        Assert.Equal(screen, frame.Controller.CurrentScreenType);
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.FieldUi));
        Assert.True(HandClock.AdvanceUntil(() => frame.Controller.CurrentScreenType == target, 5));
    }

    [Fact]
    public void The_link_that_started_the_program_is_followed_once_the_policy_is_accepted()
    {
        using var frame = new Frame().PutUsual();
        (frame.Links.DeepLinkActivated, frame.Links.DeepLinkContentType) = (true, UrlContentType.BuildingInstructions);
        frame.Open(AppStoreType.Huawei);
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete));
        HandClock.Advance(5);
        Assert.Equal(UiScreenType.AppStartPolicy, frame.Controller.CurrentScreenType);
        Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.Intro));
        Assert.True(HandClock.AdvanceUntil(() => frame.Controller.CurrentScreenType == UiScreenType.TrainingGroup, 5));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Random_presses_never_block_the_navigation(int seed)
    {
        using var frame = Frame.AtHome();
        var chance = new Random(seed);
        UiScreenType[] all = [UiScreenType.FieldUi, UiScreenType.PlayCenter, UiScreenType.Community, UiScreenType.TrainingGroup,
            UiScreenType.VideoContent, UiScreenType.DeviceRoster, UiScreenType.Popup];
        TransitionConfigType[] ways = [TransitionConfigType.Default, TransitionConfigType.None, TransitionConfigType.SlideOutToBottom,
            TransitionConfigType.SceneFadeIn, TransitionConfigType.Appear];
        foreach (var type in all) frame[type].OnBack = frame[type].GoBack;
        var before = new SceneObject("before");
        var accepted = 0;

        for (var press = 0; press < 2000; press++)
        {
            switch (chance.Next(10))
            {
                case 0: Hand.Strike((int)Key.Escape); break;
                case 1: frame.Controller.GoToMainScreen(); break;
                case 2:
                    frame.Controller.ActivateViewBehind(all[chance.Next(6)] is var type && type != frame.Controller.CurrentScreenType
                    && !frame.Model.IsInTransition() ? type : UiScreenType.DeepLinkIntro, null); break;
                default:
                    if (frame.Controller.RequestChangeScreen(all[chance.Next(all.Length)], ways[chance.Next(ways.Length)],
                    ways[chance.Next(ways.Length)], chance.Next(2) == 0)) accepted++; break;
            }
            HandClock.Advance(chance.Next(12) * HandClock.FrameTime);
        }
        Assert.True(accepted > 100);
        frame.Settle();
        if (frame.Controller.CurrentScreenType != UiScreenType.PlayCenter) frame.Go(UiScreenType.PlayCenter);
        frame.Go(UiScreenType.FieldUi, @in: TransitionConfigType.None); // no transition moves the screen to its place
        Assert.Equal(("FieldUi", "FieldUi", "MainNavigationBar"), (frame.History, frame.Visible, frame.Bars));
        Assert.Equal(before.Id + 1, new SceneObject("after").Id); // no screen change has created an object
        Assert.Equal((default, 1f), (frame[UiScreenType.FieldUi].Rect.Position2, frame[UiScreenType.FieldUi].Rect.LocalScale.X));
        frame.Go(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.None);
        Assert.Equal(1, frame[UiScreenType.Popup].Get<UiGroup>()!.Opacity); // it has faded out before and must be opaque again
    }
}
