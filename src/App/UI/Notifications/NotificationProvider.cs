using App.UI.Navigation;
using Engine.Objects;

namespace App.UI.Notifications;

public readonly record struct Notification(NotificationIdentifier Identifier, Template NotificationTemplate);

/// <summary>The banner of each kind.</summary>
public sealed class NotificationProvider(IReadOnlyList<Notification> notificationTemplates)
{
    public Template GetNotificationTemplate(NotificationIdentifier identifier) =>
        notificationTemplates.First(notification => notification.Identifier == identifier).NotificationTemplate;
}
