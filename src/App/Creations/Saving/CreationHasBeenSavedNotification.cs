using App.Creations.Own;
using App.Data.UserCreations;
using App.UI.Navigation;
using App.UI.Notifications;
using Engine.Objects;

namespace App.Creations.Saving;

/// <summary>Says that a level was saved. A tap opens the saved creation.</summary>
[Template("NotificationCreationHasBeenSaved")]
public sealed class CreationHasBeenSavedNotification : NotificationBehaviour
{
    private const double NotificationDuration = 10, NotificationShowDelay = 1;

    private CreationRoom creations = null!;
    private INavigationController navigationController = null!;

    public override double DelayOnNewScreen => NotificationShowDelay;

    public void InjectDependencies(CreationRoom creations, INavigationController navigationController) =>
        (this.creations, this.navigationController) = (creations, navigationController);

    public void OnNotificationClick()
    {
        if (creations.GetUserCreation(creations.GetMostRecentUserCreationUid()) is { } creation)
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
