using App.UI.Navigation;
using Engine.Content;
using Engine.Injection;
using Engine.Objects;

namespace App.UI.Notifications;

public readonly record struct Notification(NotificationIdentifier Identifier, Template NotificationTemplate);

/// <summary>Provides the template for each kind of banner.</summary>
public sealed class NotificationProvider(IReadOnlyList<Notification> notificationTemplates)
{
    public Template GetNotificationTemplate(NotificationIdentifier identifier) =>
        notificationTemplates.First(notification => notification.Identifier == identifier).NotificationTemplate;
}

internal sealed class NotificationProviderInstaller : Installer
{
    public override void InstallBindings() =>
        Bind<NotificationProvider>().From(_ => Packaged.Load<NotificationProvider>(nameof(NotificationTemplates))!);
}
