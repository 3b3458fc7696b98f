using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.Tweeners;

/// <summary>
/// Exchanges what stands on a card: everything on it fades out, is changed while nothing of it is seen, and fades in. The card stays.
/// </summary>
public sealed class ContentChange : Component
{
    private (UiGroup Group, float Opacity)[] content = [];
    private Tween? motion;

    /// <summary>Makes the change at once if the card is out of sight, or leaves it while the change is going on.</summary>
    public void Play(Action change)
    {
        motion?.CompleteAll();
        if (!IsActiveAndOn)
        {
            change();
            return;
        }
        FindContent();
        motion = new Sequence()
            .Append(Tween.Over(MotionStyle.PopOut, part => Show(1 - part)))
            .AppendCall(() =>
            {
                Show(1);
                change();
                FindContent();
                Show(0);
            })
            .Append(Tween.Over(MotionStyle.PopIn, Show)).On(this);
    }

    protected override void Disabled() => motion?.CompleteAll();

    private void FindContent()
    {
        var groups = Array.ConvertAll([.. Object.Children], static child => child.GetOrAdd<UiGroup>());
        content = Array.ConvertAll(groups, static group => (group, group.Opacity));
    }

    private void Show(float part)
    {
        foreach (var (group, opacity) in content) group.Opacity = opacity * part;
    }
}
