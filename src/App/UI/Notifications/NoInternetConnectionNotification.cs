using App.UI.Navigation;
using Engine.Objects;

namespace App.UI.Notifications;

/// <summary>Shows a banner whenever the app detects that there is no internet connection.</summary>
[Template]
public sealed class NoInternetConnectionNotification : Component
{
    private NotificationBehaviour noInternetNotification = null!;
    private NotificationProvider notificationProvider = null!;
    private IDisposable? subscription;

    [field: Designed] public NotificationIdentifier NotificationIdentifier { get; set; } = NotificationIdentifier.NoInternetContent;

    public void InjectDependencies(NotificationProvider notificationProvider) => this.notificationProvider = notificationProvider;

    public void StartPrompt() => noInternetNotification.Show();
    public void HidePrompt() => noInternetNotification.Hide();

    protected override void Created()
    {
        noInternetNotification = notificationProvider.GetNotificationTemplate(NotificationIdentifier).Copy<NotificationBehaviour>(Object);
        noInternetNotification.SetOnClickBehaviour(HidePrompt);
        noInternetNotification.HideInstantly();
    }

    protected override void Enabled() => subscription = NavigationEventBus.OnNoInternetConnectionDetected.Subscribe(StartPrompt);

    protected override void Disabled()
    {
        subscription?.Dispose();
        HidePrompt();
    }

    private static NoInternetConnectionNotification Make()
    {
        var made = SceneObject.NewUi(nameof(NoInternetConnectionNotification));
        made.Rect.Fill();
        return made.Add<NoInternetConnectionNotification>();
    }
}
