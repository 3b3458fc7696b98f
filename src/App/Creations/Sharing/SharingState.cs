namespace App.Creations.Sharing;

/// <summary>The sharing state of a creation, as the screens show it.</summary>
public enum SharingState
{
    LoggedOut,
    Unshared,

    /// <summary>A grown-up has not yet agreed to shared photos.</summary>
    AccountUpgradeNeeded,
    AwaitingApproval,
    ShareAccepted,
    ShareRejected,
    SharingFailed,
    SharingDisabled,
    AlreadySharedByAnotherAccount,

    /// <summary>Only its maker can share it.</summary>
    MadeByAnotherAccount,

    /// <summary>The creation is posted; its state must be requested from the service.</summary>
    WaitingForBackend,
    Uploading,
    None,
}

public sealed record ModerationStatus(SharingState State, bool IsAppealed = false, IReadOnlyList<string>? Reasons = null)
{
    public IReadOnlyList<string> RejectionReasons => Reasons ?? [];
}
