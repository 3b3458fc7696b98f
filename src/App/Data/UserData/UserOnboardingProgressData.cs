namespace App.Data.UserData;

/// <summary>The user's onboarding progress. The list is shared with the user's saved data.</summary>
public record struct UserOnboardingProgressData
{
    public bool HasUserSeenIntroVideo { get; set; }
    public bool HasUserAcceptedPrivacyPolicy { get; set; }
    public bool HasUserBeenConnectedToFigure { get; set; }
    public bool HasUserBeenLoggedIn { get; set; }
    public bool HasUserSeenStoreRatingPopUp { get; set; }

    /// <summary>The identifiers of the completed tutorial steps, in the order of their completion.</summary>
    public List<string>? ResolvedTutorialSteps { get; set; }

    public bool HasPeltoBeenOnboarded { get; set; }
    public bool HasVarnoBeenOnboarded { get; set; }
    public bool HasLirraBeenOnboarded { get; set; }
    public bool HasUserBeenPreparedForNewBiomeScroller { get; set; }
}
