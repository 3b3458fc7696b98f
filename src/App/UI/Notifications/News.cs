using App.UI.Navigation;
using Engine.Objects;

namespace App.UI.Notifications;

/// <summary>Tells how something has ended that a person began, on whichever page they are by then.</summary>
[Template]
public sealed class News : BannerInFront
{
    protected override IDisposable Listen() => NavigationEventBus.OnNews.Subscribe(Tell);

    private void Tell(NotificationIdentifier identifier, string[] terms)
    {
        var banner = Take(identifier);
        if (terms.Length > 0) banner.SetLocalizationTexts(terms);
        Show();
    }

    private static News Make()
    {
        var made = SceneObject.NewUi(nameof(News));
        made.Rect.Fill();
        return made.Add<News>();
    }
}
