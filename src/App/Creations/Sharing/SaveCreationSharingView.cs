using App.AccountService;
using App.Data.UserCreations;
using App.UI.Texts;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using ServiceSdk.Profile;

namespace App.Creations.Sharing;

/// <summary>Shows the user who would share a creation, and what is still missing for that.</summary>
public sealed class SaveCreationSharingView : Component
{
    private readonly IMoskLogger logger = new MoskLogger<SaveCreationSharingView>();
    private ILoginUtility login = null!;
    private IProfileServiceFacade profile = null!;
    private ISharingUtility? sharing;
    private UserCreation? userCreation;
    private bool isSharedWhenSaved;

    [field: Designed] public AvatarView Avatar { get; set; } = null!;
    [field: Designed] public Label Username { get; set; } = null!;

    /// <summary>The avatar and the name.</summary>
    [field: Designed] internal SceneObject User { get; set; } = null!;

    /// <summary>Separates the user from what can be done.</summary>
    [field: Designed] internal SceneObject Line { get; set; } = null!;

    /// <summary>The description and the toggle.</summary>
    [field: Designed] internal SceneObject Share { get; set; } = null!;
    [field: Designed] public Localize SharingDescription { get; set; } = null!;
    [field: Designed] public Toggle ShareToggle { get; set; } = null!;
    [field: Designed] public Button PrerequisiteToShareButton { get; set; } = null!;

    /// <summary>Whether the child wants to share the creation when it is saved.</summary>
    public bool IsSharingWished => Object.ActiveInScene && ShareToggle is { IsOn: true, Object.ActiveInScene: true };

    /// <summary>Without <paramref name="sharing"/> there is no community, and the view stays hidden.</summary>
    public void InjectDependencies(ILoginUtility login, IProfileServiceFacade profile, ISharingUtility? sharing = null) =>
        (this.login, this.profile, this.sharing) = (login, profile, sharing);

    /// <param name="hasPhoto">Creations without a photo cannot be shared, and have no card.</param>
    /// <param name="isEditable">Whether the creation can be saved here, and be shared with that.</param>
    public void Show(UserCreation? creation, bool hasPhoto, bool isEditable)
    {
        (userCreation, isSharedWhenSaved) = (creation, isEditable);
        Object.Active = sharing is not null && creation is not null && hasPhoto;
        if (!Object.Active) return;
        ShowState();
        if (ShareToggle.Object.Active) CheckPermission().Unawaited();
    }

    protected override void Created() => PrerequisiteToShareButton.Clicked += PrepareSharing;

    protected override void Enabled()
    {
        login.OnAuthenticationChanged += OnAuthenticationChanged;
        profile.OnProfileUpdated += OnProfileUpdated;
        LookForAnswer().Unawaited();
    }

    protected override void Disabled()
    {
        login.OnAuthenticationChanged -= OnAuthenticationChanged;
        profile.OnProfileUpdated -= OnProfileUpdated;
        ShareToggle.SetSilently(false);
    }

    /// <summary>Offers to ask a grown-up instead if they have withdrawn their consent elsewhere.</summary>
    private async Task CheckPermission()
    {
        if (!await sharing!.CheckPermission() && this.Exists() && Object.ActiveInScene) ShowState();
    }

    private void OnAuthenticationChanged(bool isAuthenticated)
    {
        ShareToggle.SetSilently(false); // it was another user's wish
        ShowState();
    }

    private void OnProfileUpdated(IUserProfile? userProfile) => ShowState(); // what the account may do has been updated with it

    private void ShowUser()
    {
        Avatar.TrySetAvatar();
        Username.Text = profile.CurrentName;
    }

    private void ShowState()
    {
        User.Active = login.IsAuthenticated;
        ShowUser();
        if (userCreation is null || sharing is null) return;
        var state = sharing.GetSharingState(userCreation);
        switch (state)
        {
            case SharingState.LoggedOut: Ask(new("MOSK_UI/Share with your friends", "MOSK_UI/Login")); break;
            case SharingState.AccountUpgradeNeeded: Ask(ConsentOffer.For(login.PhotoConsent)); break;
            case SharingState.Unshared when isSharedWhenSaved:
                Set("MOSK_UI/Share with your friends", canShare: true, buttonTerm: null); break;
            default:
                if (state is SharingState.AlreadySharedByAnotherAccount or SharingState.None) logger.Error($"Unsupported state: {state}");
                ShowOnlyUser();
                break;
        }
    }

    /// <summary>A grown-up may have said yes or no in the meantime.</summary>
    private async Task LookForAnswer()
    {
        if (userCreation is null || sharing?.GetSharingState(userCreation) != SharingState.AccountUpgradeNeeded) return;
        await login.RefreshLoginSession();
        if (this.Exists()) ShowState();
    }

    private void Ask(ConsentOffer offer) => Set(offer.Description, canShare: false, offer.Button);

    /// <summary>The creation is shared already or being sent, so there is nothing to do.</summary>
    private void ShowOnlyUser()
    {
        User.Active = Username.Object.Active = true;
        Line.Active = Share.Active = ShareToggle.Object.Active = PrerequisiteToShareButton.Object.Active = false;
    }

    private void Set(string description, bool canShare, string? buttonTerm)
    {
        (Line.Active, Share.Active) = (login.IsAuthenticated, true);
        SharingDescription.SetTerm(description);
        Username.Object.Active = canShare;
        ShareToggle.Object.Active = canShare;
        PrerequisiteToShareButton.Object.Active = buttonTerm is not null;
        if (buttonTerm is not null) PrerequisiteToShareButton.Label().Get<Localize>()!.SetTerm(buttonTerm);
    }

    private void PrepareSharing()
    {
        if (userCreation is null || sharing is null) return;
        var state = sharing.GetSharingState(userCreation);
        if (state == SharingState.LoggedOut) login.AttemptLogin().Unawaited();
        else if (state == SharingState.AccountUpgradeNeeded) sharing.UpgradeAccount(UiScreenType.SaveCreation, () =>
        {
            if (this.Exists()) ShowState();
        });
    }
}
