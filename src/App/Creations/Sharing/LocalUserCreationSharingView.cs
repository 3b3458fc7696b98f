using App.AccountService;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;

namespace App.Creations.Sharing;

/// <summary>Shown beside one of the child's own creations: its author, its state in the community, and the next possible action.</summary>
public sealed class LocalUserCreationSharingView : Component
{
    private ILoginUtility login = null!;
    private IProfileServiceFacade profile = null!;

    [field: Designed] public AvatarView Avatar { get; set; } = null!;
    [field: Designed] public Label Username { get; set; } = null!;
    [field: Designed] public Localize StatusDescription { get; set; } = null!;
    [field: Designed] public Button ShareButton { get; set; } = null!;
    [field: Designed] public SceneObject ShareIcon { get; set; } = null!;
    [field: Designed] public SceneObject LikeCounter { get; set; } = null!;
    [field: Designed] public Picture LikeIcon { get; set; } = null!;
    [field: Designed] public Label LikesCount { get; set; } = null!;
    [field: Designed] public SceneObject RejectionReasonRoot { get; set; } = null!;
    [field: Designed] public SceneObject RejectionReasonContent { get; set; } = null!;
    [field: Designed] public Template RejectionReason { get; set; } = null!;

    public void InjectDependencies(ILoginUtility login, IProfileServiceFacade profile) => (this.login, this.profile) = (login, profile);

    public void Show(ModerationStatus status)
    {
        Avatar.TrySetAvatar();
        (Username.Text, Username.Object.Active) = (profile.CurrentName, profile.HasUserProfile);
        LikeCounter.Active = false;
        ShowReasons(status.State == SharingState.ShareRejected ? status.RejectionReasons : []);
        switch (status.State)
        {
            case SharingState.LoggedOut: Set("MOSK_UI/Login to Share with Friends", "MOSK_UI/Login"); break;
            case SharingState.Unshared: Set("MOSK_CREATIONS/Share on ZEKO Fennix", "MOSK_UI/Share", ButtonLook.Main); break;
            case SharingState.AccountUpgradeNeeded:
                var offer = ConsentOffer.For(login.PhotoConsent);
                Set(offer.Description, offer.Button); break;
            case SharingState.AwaitingApproval: Set("MOSK_UI/Waiting For Approval"); break;
            case SharingState.ShareAccepted: Set("MOSK_UI/Shared"); break;
            case SharingState.ShareRejected: Set("MOSK_UI/Not Approved"); break;
            case SharingState.SharingFailed: Set("MOSK_UI/Sent Later", "MOSK_DEVICE_UPDATE/Try Again", ButtonLook.Main); break;
            case SharingState.WaitingForBackend: Set("MOSK_UI/Loading"); break;
            case SharingState.Uploading: Set("MOSK_DEVICE_UPDATE/Uploading"); break;
            case SharingState.AlreadySharedByAnotherAccount: Set("MOSK_UI/Shared By Another Account"); break;
            case SharingState.MadeByAnotherAccount: Set("MOSK_UI/Made By Another Account"); break;
            case SharingState.SharingDisabled: Set("MOSK_UI/Sharing Disabled"); break;
            case SharingState.None: Set(""); break;
            default: throw new ArgumentOutOfRangeException(nameof(status), status.State, "Unsupported state");
        }
        (StatusLabel.Tint, StatusLabel.Weight) = status.State == SharingState.ShareRejected
            ? (ColorLibrary.DarkRed, 700)
            : (ColorLibrary.AlmostBlack, 500);
    }

    public void ShowLikes(int count)
    {
        LikeIcon.Sprite = Packaged.Load<Sprite>(count > 0 ? "icons/thumb-filled" : "icons/thumb");
        (LikesCount.Text, LikeCounter.Active) = ($"{count}", true);
    }

    private Label StatusLabel => StatusDescription.Get<Label>()!;

    private void Set(string description, string? buttonTerm = null, ButtonLook? look = null)
    {
        StatusDescription.Object.Active = description.Length > 0;
        if (description.Length > 0) StatusDescription.SetTerm(description);
        ShareButton.Object.Active = buttonTerm is not null;
        if (buttonTerm is null) return;
        ShareButton.Look = look ?? ButtonLook.Second;
        ShareButton.Label().Get<Localize>()!.SetTerm(buttonTerm);
        ShareIcon.Active = buttonTerm == "MOSK_UI/Share";
    }

    private void ShowReasons(IReadOnlyList<string> reasons)
    {
        RejectionReasonContent.DeleteChildren();
        foreach (var reason in reasons) RejectionReason.Copy<RejectionReasonController>(RejectionReasonContent).SetText(reason);
        RejectionReasonRoot.Active = reasons.Count > 0;
    }
}

/// <summary>One reason why a creation was not approved.</summary>
public sealed class RejectionReasonController : Component
{
    [field: Designed] public Label Label { get; set; } = null!;

    public void SetText(string text) => Label.Text = text;
}
