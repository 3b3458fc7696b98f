using App.Data.UserData;
using Foundation.Logging;

namespace App.Data;

/// <summary>Provides the user's onboarding progress since the first start. It is part of the user's file; every change is saved.</summary>
public sealed class UserOnboardingManager(OnboardingRoom room)
{
    private readonly IMoskLogger logger = new MoskLogger<UserOnboardingManager>();

    /// <summary>Older files name the figures that were introduced; since then a first connection introduces them.</summary>
    public bool HasAnyFigureBeenOnboarded =>
        Progress.HasUserBeenConnectedToFigure || HasPeltoBeenOnboarded || HasVarnoBeenOnboarded || HasLirraBeenOnboarded;
    public bool HasPeltoBeenOnboarded => Progress.HasPeltoBeenOnboarded;
    public bool HasVarnoBeenOnboarded => Progress.HasVarnoBeenOnboarded;
    public bool HasLirraBeenOnboarded => Progress.HasLirraBeenOnboarded;
    public bool HasUserAcceptedPrivacyPolicy => Progress.HasUserAcceptedPrivacyPolicy;
    public bool HasSeenIntroVideo => Progress.HasUserSeenIntroVideo;
    public bool HasUserSeenStoreRatingPopUp => Progress.HasUserSeenStoreRatingPopUp;
    public bool HasUserBeenPreparedForNewBiomeScroller => Progress.HasUserBeenPreparedForNewBiomeScroller;

    private UserOnboardingProgressData Progress => room.UserOnboardingProgressData;

    public void UpdateFirstTimeUserFlowToCompleted()
    {
        room.UpdateUserProgression(static progress =>
            progress with { HasUserSeenIntroVideo = true, HasUserBeenPreparedForNewBiomeScroller = true });
        logger.Debug("User has seen Intro Video.");
    }

    public void UpdatePreparedForNewBiomeScroller() =>
        room.UpdateUserProgression(static progress => progress with { HasUserBeenPreparedForNewBiomeScroller = true });

    public void UpdatePrivacyPolicyAccepted(bool isAccepted)
    {
        if (HasUserAcceptedPrivacyPolicy == isAccepted) return;
        room.UpdateUserProgression(progress => progress with { HasUserAcceptedPrivacyPolicy = isAccepted });
        logger.Debug($"Privacy Policy agreement changed. Accepted: {isAccepted}.");
    }

    public void UpdateUserLoggedInSuccessfully()
    {
        room.UpdateUserProgression(static progress => progress with { HasUserBeenLoggedIn = true });
        logger.Debug("First-time user login.");
    }

    public void UpdateStoreRatingPopUpShown()
    {
        room.UpdateUserProgression(static progress => progress with { HasUserSeenStoreRatingPopUp = true });
        logger.Debug("User has seen Store Rating Popup.");
    }

    public void ResolveTutorialStep(string id)
    {
        room.UpdateUserProgression(progress => progress with { ResolvedTutorialSteps = [.. progress.ResolvedTutorialSteps ?? [], id] });
        logger.Debug($"User completed Tutorial. Tutorial Id: {id}.");
    }

    public bool IsTutorialStepResolved(string id) => Progress.ResolvedTutorialSteps?.Contains(id) == true;

    public void ResetTutorialSteps() => room.UpdateUserProgression(static progress => progress with { ResolvedTutorialSteps = [] });
}
