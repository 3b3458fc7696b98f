using App.Creations.Own;
using App.Data;
using App.UI.Navigation;
using App.UI.Notifications;
using Engine.Objects;

namespace App.Creations.Saving;

/// <summary>Says that a level was saved. A tap opens the saved creation.</summary>
[Template("NotificationCreationHasBeenSaved")]
public sealed class CreationHasBeenSavedNotification : NotificationBehaviour
{
    private const double NotificationDuration = 10, NotificationShowDelay = 1;

    private IDataManager dataManager = null!;
    private INavigationController navigationController = null!;

    public override double DelayOnNewScreen => NotificationShowDelay;

    public void InjectDependencies(IDataManager dataManager, INavigationController navigationController) =>
        (this.dataManager, this.navigationController) = (dataManager, navigationController);

    public void OnNotificationClick()
    {
        if (dataManager.GetUserCreation(dataManager.GetMostRecentUserCreationUid()) is { } creation)
        {
            var parameters = new ScreenParameterUserCreation
            {
                MoskInspirationContentData = new(creation), ReturnScreenType = navigationController.CurrentScreenType,
            };
            navigationController.RequestChangeScreen(UiScreenType.LocalUserCreationContent, TransitionConfigType.Default,
                TransitionConfigType.Default, parameters);
        }
        Hide();
    }

    internal static CreationHasBeenSavedNotification Make()
    {
        var banner = NotificationBanner.Make<CreationHasBeenSavedNotification>(nameof(CreationHasBeenSavedNotification), "check",
            "MOSK_UI/Notification Creation Saved");
        banner.Duration = NotificationDuration;
        return banner;
    }

    protected override void Created()
    {
        base.Created();
        SetOnClickBehaviour(OnNotificationClick);
    }
}
