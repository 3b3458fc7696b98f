using App.Toys;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>The user's onboarding progress. <see cref="UserOnboardingManager"/> provides access to it.</summary>
public sealed class OnboardingRoom : Room
{
    private readonly IFigureModelManager figures;

    public OnboardingRoom(UserStateFile file, IFigureModelManager figureModelManager) : base(file)
    {
        figures = figureModelManager;
        // Any connection state means that a figure has been connected.
        figures.ConnectedSubscription.Subscribe((_, _) => SetUserHasBeenConnectedToFigure(Math.Max(figures.FigureModels.Count, 1)));
    }

    public UserOnboardingProgressData UserOnboardingProgressData =>
        Get<State>().Progress with { HasUserBeenConnectedToFigure = Get<Company>().HasHadFigure };

    /// <summary>Whether the user has ever had a figure connected. A sibling on this device may have had none.</summary>
    /// <param name="atOnce">2 for friends.</param>
    public bool HasUserBeenConnectedToFigure(int atOnce = 1) =>
        Math.Max(Get<Company>().MostFigures, figures.FigureModels.Count) >= atOnce;

    /// <summary>Saves.</summary>
    public void UpdateUserProgression(Func<UserOnboardingProgressData, UserOnboardingProgressData> change)
    {
        var progress = change(UserOnboardingProgressData);
        Change<State>(kept => kept.Progress = progress);
        Change<Company>(kept => kept.HasHadFigure = progress.HasUserBeenConnectedToFigure);
        Save();
    }

    /// <summary>Saves if the user has not had as many before.</summary>
    /// <param name="atOnce">How many are connected.</param>
    public void SetUserHasBeenConnectedToFigure(int atOnce = 1)
    {
        if (Get<Company>().MostFigures >= atOnce) return;
        Change<Company>(kept => kept.MostFigures = atOnce);
        Save();
    }

    /// <summary>What a connected figure shows is known after a reset, too. Saves if there is one.</summary>
    internal void HasBeenReset() => SetUserHasBeenConnectedToFigure(figures.FigureModels.Count);

    private sealed class State : IKept
    {
        internal UserOnboardingProgressData Progress;

        [JsonProperty("_introFlowCompleted", Order = 2)]
        private bool SeenIntro { get => Progress.HasUserSeenIntroVideo; set => Progress.HasUserSeenIntroVideo = value; }

        [JsonProperty("_privacyPolicyAccepted", Order = 3)]
        private bool AcceptedPolicy { get => Progress.HasUserAcceptedPrivacyPolicy; set => Progress.HasUserAcceptedPrivacyPolicy = value; }

        [JsonProperty("_userHasLoggedInEver", Order = 5)]
        private bool LoggedIn { get => Progress.HasUserBeenLoggedIn; set => Progress.HasUserBeenLoggedIn = value; }

        [JsonProperty("_hasShownStoreRatingPopUp", Order = 6)]
        private bool SeenRating { get => Progress.HasUserSeenStoreRatingPopUp; set => Progress.HasUserSeenStoreRatingPopUp = value; }

        [JsonProperty("_resolvedTutorialSteps", Order = 7)]
        private List<string>? Steps { get => Progress.ResolvedTutorialSteps; set => Progress.ResolvedTutorialSteps = value; }

        [JsonProperty("hasPeltoBeenOnboarded", Order = 8)]
        private bool Pelto { get => Progress.HasPeltoBeenOnboarded; set => Progress.HasPeltoBeenOnboarded = value; }

        [JsonProperty("hasVarnoBeenOnboarded", Order = 9)]
        private bool Varno { get => Progress.HasVarnoBeenOnboarded; set => Progress.HasVarnoBeenOnboarded = value; }

        [JsonProperty("hasLirraBeenOnboarded", Order = 10)]
        private bool Lirra { get => Progress.HasLirraBeenOnboarded; set => Progress.HasLirraBeenOnboarded = value; }

        [JsonProperty("hasUserBeenPreparedForNewBiomeScroller", Order = 11)]
        private bool Prepared
        {
            get => Progress.HasUserBeenPreparedForNewBiomeScroller;
            set => Progress.HasUserBeenPreparedForNewBiomeScroller = value;
        }

        /// <summary>After a reset the user is not guided through the home field again.</summary>
        public void BeginAgain() => Prepared = true;

        /// <summary>The account may stay signed in, and what is removed from it then must not come back.</summary>
        public bool TakeOver(IKept before)
        {
            LoggedIn = ((State)before).LoggedIn;
            return false;
        }
    }

    private sealed class Company : IOwned
    {
        [JsonProperty("_haveUserBeenConnected", Order = 4)]
        public bool HasHadFigure { get => MostFigures > 0; set => MostFigures = value ? Math.Max(MostFigures, 1) : 0; }

        [JsonProperty("_mostFiguresConnected", Order = 47)] public int MostFigures;

        public bool ShouldSerializeMostFigures() => MostFigures > 1;

        public void Receive(IOwned shown, IOwned before)
        {
            var most = ((Company)shown).MostFigures;
            if (most > ((Company)before).MostFigures) MostFigures = Math.Max(MostFigures, most);
        }
    }
}
