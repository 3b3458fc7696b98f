using System.Collections;
using App.AccountService;
using App.Creations.SocialContent;
using App.UI.Decorations;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using UiTools.StatePresets;
using UiTools.StatePresets.StatePresetRecords;

namespace App.Settings.Account;

/// <summary>Lists the users whom the user has blocked in the community. It needs the community's services.</summary>
public sealed class NavigationScreenBlockedAccounts : NavigationScreenBase
{
    private const float SecondsUntilNextTry = 10;

    private readonly List<BlockedAccountListItem> activeAccountItems = [];
    private readonly Queue<BlockedAccountListItem> inactiveAccountItems = new();
    private IBlockedUsers? socialContentController;
    private IBlockingUserUtility? blockingUserUtility;
    private ILoginUtility login = null!;

    [field: Designed] public Button BackButton { get; set; } = null!;
    [field: Designed] public SceneObject BlockedAccountItemsContainer { get; set; } = null!;
    [field: Designed] public StatePresetBehaviour EmptyState { get; set; } = null!;
    [field: Designed] public StatePresetBehaviour FilledState { get; set; } = null!;
    [field: Designed] public StatePresetBehaviour LoadingState { get; set; } = null!;

    public void InjectDependencies(IBlockedUsers? socialContentController, IBlockingUserUtility? blockingUserUtility,
        ILoginUtility login) =>
        (this.socialContentController, this.blockingUserUtility, this.login) = (socialContentController, blockingUserUtility, login);

    /// <summary>The user could be a child by then.</summary>
    public override bool CanComeBack => false;

    public override UiScreenType? PartOf => UiScreenType.SettingsForGrownUps;

    public override void OnTransitionInEnd() => socialContentController?.RequestBlockedUsers();

    public override void Return() =>
        Return(TransitionConfigType.SlideOutToBottom, TransitionConfigType.Appear);

    protected override void Created() => BackButton.Clicked += Return;

    protected override void Enabled()
    {
        LoadingState.Apply();
        login.OnAuthenticationChanged += ShowOthers;
        if (socialContentController is not null) socialContentController.OnBlockedUsersUpdated += UpdateBlockedUsers;
    }

    protected override void Disabled()
    {
        login.OnAuthenticationChanged -= ShowOthers;
        if (socialContentController is not null) socialContentController.OnBlockedUsersUpdated -= UpdateBlockedUsers;
        ReleaseAll();
    }

    /// <summary>Each user has blocked others.</summary>
    private void ShowOthers(bool isAuthenticated)
    {
        ReleaseAll();
        LoadingState.Apply();
        socialContentController?.RequestBlockedUsers();
    }

    private void UpdateBlockedUsers(IReadOnlyList<User>? users, bool isSuccessful)
    {
        if (!isSuccessful || users is null)
        {
            NavigationEventBus.OnAnswerMissing.Publish();
            Run(AskAgain());
            return;
        }
        ReleaseAll(); // the answer may arrive twice
        (users.Count == 0 ? EmptyState : FilledState).Apply();
        foreach (var user in users) GetAccountItem().Initialize(user);
    }

    private IEnumerator AskAgain()
    {
        yield return Wait.Seconds(SecondsUntilNextTry);
        socialContentController?.RequestBlockedUsers();
    }

    private BlockedAccountListItem GetAccountItem()
    {
        if (!inactiveAccountItems.TryDequeue(out var item)) item = Templates.Copy<BlockedAccountListItem>(BlockedAccountItemsContainer);
        item.Object.Active = true;
        item.Object.ChildIndex = int.MaxValue;
        item.OnAccountUnblocked += OnAccountUnblocked;
        activeAccountItems.Add(item);
        return item;
    }

    private void OnAccountUnblocked(BlockedAccountListItem item, User user) => UnblockUser(item, user).Unawaited();

    /// <summary>The row of a user who is still blocked stays.</summary>
    private async Task UnblockUser(BlockedAccountListItem item, User user)
    {
        if (blockingUserUtility is null || !await blockingUserUtility.UnblockUser(user.UserId)) return;
        if (!Object.ActiveInScene || !activeAccountItems.Remove(item)) return;
        ReleaseAccountItem(item);
        if (activeAccountItems.Count == 0) EmptyState.Apply();
    }

    private void ReleaseAll()
    {
        activeAccountItems.ForEach(ReleaseAccountItem);
        activeAccountItems.Clear();
    }

    private void ReleaseAccountItem(BlockedAccountListItem item)
    {
        item.Object.Active = false;
        item.OnAccountUnblocked -= OnAccountUnblocked;
        inactiveAccountItems.Enqueue(item);
    }
}

[Template("Screens/BlockedAccounts", Label = NavigationView.ScreenTemplateLabel)]
internal static class BlockedAccountsTemplate
{
    internal static NavigationScreenBlockedAccounts Make()
    {
        var root = ScreenBuilding.New("BlockedAccounts", "");
        root.PutTitle("MOSK_UI/Blocked accounts");
        var view = root.PutScrollView("Accounts");
        view.Rect.Fill(0, 0, 0, Device.IsTablet ? 96 : 60);
        var side = (int)(Device.Points.X - (Device.IsTablet ? 640 : 560)) / 2;
        (view.Content!.Get<Column>()!.Padding, view.Content.Get<Column>()!.Spacing) = (new(side, 8, side, 32), Device.IsTablet ? 16 : 10);

        var ring = root.PutWaitingRing("Loading", 72, ColorLibrary.DarkBlue);
        var nobody = root.PutText("Nobody", "MOSK_UI/Nobody is blocked", Device.IsTablet ? 28 : 20, 700);
        (nobody.Tint, nobody.Align) = (ColorLibrary.DarkBlue, TextAlign.Centre);
        nobody.Rect.Pin(new(0.5f), default, new(Device.Points.X * 0.7f, 120));
        SceneObject[] faces = [view.Object, nobody.Object, ring];
        var back = root.PutBackButton();
        return root.Add<NavigationScreenBlockedAccounts>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.BlockedAccounts, "settings_blocked_accounts");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 4);
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
            (screen.BackButton, screen.BlockedAccountItemsContainer) = (back, view.Content);
            (screen.FilledState, screen.EmptyState, screen.LoadingState) = (Only(view.Object), Only(nobody.Object), Only(ring));
        });

        StatePresetBehaviour Only(SceneObject shown) => root.Add<StatePresetBehaviour>(state =>
            state.StatePresetRecords = [
                .. faces.Select(face => new SceneObjectActiveStatePresetRecord { Target = face, Active = face == shown })]);
    }
}
