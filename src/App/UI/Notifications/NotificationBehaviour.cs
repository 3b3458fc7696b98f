using System.Collections;
using Engine;
using Engine.Objects;
using Engine.Time;

namespace App.UI.Notifications;

/// <summary>A banner over a screen.</summary>
public class NotificationBehaviour : Component
{
    /// <summary>Seconds until it shows itself on a screen that has just come in.</summary>
    public virtual double DelayOnNewScreen => 0;

    public void Show() => Object.Active = true;

    public void Show(double delay)
    {
        if (delay <= 0) Show();
        else Routine.Start(ShowLater());

        IEnumerator ShowLater()
        {
            yield return Wait.Seconds(delay);
            if (this.Exists()) Show();
        }
    }
}
