using App.UI.Navigation;
using Engine.Objects;

namespace App.UI.Notifications;

/// <summary>Shows a banner whenever the app detects that there is no internet connection.</summary>
[Template]
public sealed class NoInternetConnectionNotification : BannerInFront
{
    [field: Designed] public NotificationIdentifier NotificationIdentifier { get; set; } = NotificationIdentifier.NoInternetContent;

    protected override bool GivesWay => true;

    public void StartPrompt() => Show();
    public void HidePrompt() => Banner!.Hide();

    protected override void Created() => Take(NotificationIdentifier);
    protected override IDisposable Listen() => NavigationEventBus.OnNoInternetConnectionDetected.Subscribe(StartPrompt);

    private static NoInternetConnectionNotification Make()
    {
        var made = SceneObject.NewUi(nameof(NoInternetConnectionNotification));
        made.Rect.Fill();
        return made.Add<NoInternetConnectionNotification>();
    }
}
