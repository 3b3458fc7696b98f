using System.Collections;
using System.Numerics;
using App.UI.Texts;
using App.Utility;
using App.Utility.Texts;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Localization;

namespace App.UI.Notifications;

/// <summary>
/// A banner that slides in at an edge, and out again after a time or when it is tapped. A new call during a motion continues from the
/// current position.
/// </summary>
public class NotificationBehaviour : Component
{
    private const double ShowTime = 0.25, HideTime = 0.2;
    private const float Gap = 8;

    /// <summary>In pixels: banners that overlap by less have been placed one below the other.</summary>
    private const float Touching = 0.5f;

    private bool needRebuild, isStanding;
    private float place;
    private double end;
    private Tween? runningTween;

    /// <summary>The part that is laid out again after a change of language.</summary>
    [field: Designed] public UiRect Content { get; set; } = null!;

    /// <summary>The button that covers the whole banner.</summary>
    [field: Designed] public Button NotificationBody { get; set; } = null!;
    [field: Designed] public Vector2 Min { get; set; }
    [field: Designed] public Vector2 Max { get; set; }
    [field: Designed] public Vector2 Pivot { get; set; }

    /// <summary>The position of the hidden banner.</summary>
    [field: Designed] public float Start { get; set; }

    /// <summary>The position of the visible banner on a page without a title.</summary>
    [field: Designed] public float End { get; set; }

    /// <summary>The labels for the terms that <see cref="Show(string[])"/> receives.</summary>
    [field: Designed] public Localize[] LocalizedTexts { get; set; } = [];

    /// <summary>Seconds until the banner hides by itself; 0 or less for never.</summary>
    [field: Designed] public double Duration { get; set; }

    /// <summary>Seconds until the banner appears on a screen that has just arrived.</summary>
    public virtual double DelayOnNewScreen => 0;

    public bool IsStanding => isStanding && Object.Active;

    private float Height => Math.Max(Rect.Height, NotificationBanner.Height) * Rect.LocalScale.Y;
    private UiRect Home => Rect.ParentRect!;

    /// <summary>The banner's upper edge on the screen when it stands still, and the highest one for a banner below it.</summary>
    private float Top => OnScreen(place);
    private float Below => OnScreen(place - Height - Gap);
    private float Left => Rect.PointToWorld(new(Rect.Min, 0)).X;
    private float Right => Rect.PointToWorld(new(Rect.Max, 0)).X;

    /// <summary>Finds the highest position below the page's title where no other banner stands.</summary>
    private float TakePlace()
    {
        Rect.LayoutNow(); // its text may be new
        var now = Rect.Position2.Y;
        Rect.SetAnchoredYPosition(Start); // it may itself cover the title
        place = End - PageTitle.HeightInFront;
        Rect.SetAnchoredYPosition(now);
        while (FindOverlapping() is { } other) place = Home.PointToLocal(new(0, other.Below, 0)).Y - Home.Max.Y;
        return place;
    }

    /// <summary>Other banners may belong to another page, or to none, so their places on the screen are compared.</summary>
    private NotificationBehaviour? FindOverlapping() => Scenes.FindAll<NotificationBehaviour>().Find(other =>
        other != this && other.isStanding && Left < other.Right && other.Left < Right
        && Top - other.Below > Touching && other.Top - Below > Touching);

    private float OnScreen(float place) => Home.PointToWorld(new(0, Home.Max.Y + place, 0)).Y;

    public void Show()
    {
        end = Clock.Now + ShowTime + Duration;
        Move();
    }

    /// <summary>Slides to the place that is free now, and stays no longer for that.</summary>
    public void Move()
    {
        Object.Active = isStanding = true;
        RebuildIfNeeded();
        var sequence = new Sequence().Append(Slide(TakePlace(), ShowTime, Ease.OutBack));
        if (Duration > 0) sequence.AppendInterval(end - Clock.Now - ShowTime).WhenCompleted(Hide);
        Play(sequence);
    }

    /// <summary>Moves down if a page has come whose title is higher than that of the page before.</summary>
    public void LeaveTitleFree()
    {
        var before = place;
        if (TakePlace() < before - Touching) Move();
        else place = before;
    }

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

    public void Show(params string[] localizationKeys)
    {
        SetLocalizationTexts(localizationKeys);
        Show();
    }

    public void ShowInstantly()
    {
        runningTween?.Kill();
        Object.Active = isStanding = true;
        RebuildIfNeeded();
        Rect.SetAnchoredYPosition(TakePlace());
    }

    public void Hide()
    {
        isStanding = false;
        Play(new Sequence().Append(Slide(Start, HideTime, Ease.InCubic)).WhenCompleted(SwitchOff));
    }

    public void HideInstantly()
    {
        if (!Object.ActiveInScene) return;
        Hide();
        runningTween!.Complete();
    }

    /// <summary>Labels without a term are hidden.</summary>
    public void SetLocalizationTexts(params string[] localizationKeys)
    {
        for (var i = 0; i < LocalizedTexts.Length; i++)
        {
            LocalizedTexts[i].Object.Active = i < localizationKeys.Length;
            if (i < localizationKeys.Length) LocalizedTexts[i].SetTerm(localizationKeys[i]);
        }
    }

    /// <summary>Sets an action that replaces hiding the banner.</summary>
    public void SetOnClickBehaviour(Action action) => NotificationBody.SetClick(action);

    protected override void Created()
    {
        Object.Active = false;
        (Rect.AnchorLow, Rect.AnchorHigh, Rect.Pivot) = (Min, Max, Pivot);
        Rect.SetAnchoredYPosition(Start);
        NotificationBody.Clicked += Hide;
        LocalizationManagerFacade.OnLanguageChangedEvent += RequireRebuild;
    }

    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= RequireRebuild;

    private void RequireRebuild(Locale locale) => needRebuild = true;

    private void RebuildIfNeeded()
    {
        if (needRebuild) Run(Rebuild());

        IEnumerator Rebuild()
        {
            yield return Wait.EndOfFrame;
            Content.MarkLayout();
            needRebuild = false;
        }
    }

    private Tween Slide(float y, double seconds, Ease ease) =>
        Tween.To(() => Rect.Position2.Y, Rect.SetAnchoredYPosition, y, seconds).With(ease);

    private void Play(Tween motion)
    {
        runningTween?.Kill();
        runningTween = motion.On(this);
    }

    private void SwitchOff() => Object.Active = false;
}
