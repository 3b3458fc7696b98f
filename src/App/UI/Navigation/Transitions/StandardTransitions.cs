using App.UI.TweenTracks;
using App.Utility;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using static App.UI.Navigation.TransitionConfigType;

namespace App.UI.Navigation.Transitions;

/// <summary>
/// Slides and fades for all screens and bars. Elements leave quickly and arrive with a soft end, so that both halves appear as one motion.
/// </summary>
[Template(Label = NavigationView.TransitionTemplateLabel)]
internal static class StandardTransitions
{
    private const float In = MotionStyle.Slide, Out = 0.18f, Fade = 0.2f, FastFade = 0.12f;

    /// <summary>How far a tab moves aside, as a fraction of the screen, while the page's colour covers it.</summary>
    private const float Aside = 0.06f;
    private static readonly Color page = ColorLibrary.PaleBlue, night = ColorLibrary.Night;

    internal static TransitionConfigBase[] Make() =>
    [
        Cover(FadeToBlack, night), Uncover(FadeFromBlack, night),
        Cover(FadeToBlackFast, night, FastFade), Uncover(FadeFromBlackFast, night, FastFade),
        At(FadeToZORV, 0), At(FadeFromZORV, 0), // the whole app dissolves into the instructions and back

        Come(SlideInFromBottom, y: -1), Come(SlideInFromTop, y: 1), Come(SlideInFromLeft, x: -1), Come(SlideInFromRight, x: 1),
        Go(SlideOutToBottom, y: -1), Go(SlideOutToTop, y: 1), Go(SlideOutToLeft, x: -1), Go(SlideOutToRight, x: 1),
        At(Appear, 0), At(Disappear, 1), At(Stay, 0),

        Come(NavigationBarIn, y: -0.25f), Go(NavigationBarOut, y: -0.25f), Come(TovanBarIn, y: -0.25f), Go(TovanBarOut, y: -0.25f),
        Come(PlayPortalBarIn, y: -0.25f), Go(PlayPortalBarOut, y: -0.25f), At(InvisiblePlayBarIn, 0), At(InvisiblePlayBarOut, 0),

        // The tabs lie side by side: play, home, community.
        StepAside(FieldToCommunity, -Aside), StepAside(PlayCenterToField, -Aside), StepAside(PlayCenterToCommunity, -Aside),
        StepAside(CommunityToField, Aside), StepAside(FieldToPlayCenter, Aside), StepAside(CommunityToPlayCenter, Aside),
        StepIn(SceneFadeIn), StepIn(PlayCenterSceneFadeIn), PopIn(FadeInUiGroup),

        Come(IntroIn, y: 0), Cover(IntroOut, page),
        PopIn(PopupIn), PopOut(PopupOut),
        Come(TrainingGroupIn, y: -1), Go(TrainingGroupOut, y: -1), Go(TrainingContentOut, x: -1),
        Come(PairingIn, x: 1), Go(CommunityWeeklyContentOut, y: -1),
        Come(MyCreationsOverviewIn, y: -1), Go(MyCreationsOverviewOut, y: -1), Come(MyCreationsDetailsIn, x: 1),
        Come(TakePhotoIn, y: -1), Go(TakePhotoOut, y: -1), PopIn(FullScreenPhotoIn), PopOut(FullScreenPhotoOut),
        Come(PeltoMenuOverviewIn, y: -1), Go(PeltoMenuOverviewOut, y: -1), Come(PeltoMenuChangeNameIn, x: 1),
        Go(PeltoMenuChangeNameOut, x: 1),
        Come(PlayPromptIn, y: -1), Go(PlayPromptOut, y: 1), Go(PlayPromptOutBack, y: -1), Come(PlayLoopIn, y: -1),
        Come(RecapFromPlayIn, y: -1), Go(RecapFromPlayOut, y: 1), Go(RecapFromCreationOut, y: -1),
        Come(ZorvPreLoadingScreenIn, y: -1), Go(ZorvPreLoadingScreenBack, y: -1),
        Come(GameModeDetailsIn, x: 1), Go(GameModeDetailsOutToPlay, y: 1), Come(GameModeDetailsInFromPlay, y: 1),
        Come(GameModeOverviewInFromDetails, x: -1),
    ];

    private static TransitionConfigLegacy Come(TransitionConfigType type, float x = 0, float y = 0) =>
        new() { Type = type, Duration = In, TransitionX = Settle(x, 0), TransitionY = Settle(y, 0) };

    private static TransitionConfigLegacy Go(TransitionConfigType type, float x = 0, float y = 0) =>
        new() { Type = type, Duration = Out, TransitionX = Leave(0, x), TransitionY = Leave(0, y) };

    /// <summary>Places the screen at <paramref name="y"/> (0 is its normal position) without animation.</summary>
    private static TransitionConfigLegacy At(TransitionConfigType type, float y) =>
        new() { Type = type, Duration = 0, TransitionY = new(new CurveKey(0, y)) };

    private static TransitionConfigLegacy Cover(TransitionConfigType type, Color color, float seconds = Fade) =>
        new() { Type = type, Duration = seconds, ColorFade = true, ColorFadeBegin = color.WithOpacity(0), ColorFadeEnd = color };

    private static TransitionConfigLegacy Uncover(TransitionConfigType type, Color color, float seconds = Fade) =>
        new() { Type = type, Duration = seconds, ColorFade = true, ColorFadeBegin = color, ColorFadeEnd = color.WithOpacity(0) };

    /// <summary>The screen grows while it moves aside, so that no gap appears at its edge.</summary>
    private static TransitionConfigLegacy StepAside(TransitionConfigType type, float x) => new()
    {
        Type = type, Duration = Out, TransitionX = Leave(0, x), TransitionScale = Leave(1, 1 + 2 * Aside),
        ColorFade = true, ColorFadeBegin = page.WithOpacity(0), ColorFadeEnd = page, ColorFadeCurve = Leave(0, 1),
    };

    /// <summary>Fades the screen in from the page's colour while it shrinks to its normal size.</summary>
    private static TransitionConfigLegacy StepIn(TransitionConfigType type) => new()
    {
        Type = type, Duration = In, TransitionScale = Settle(1.06f, 1),
        ColorFade = true, ColorFadeBegin = page, ColorFadeEnd = page.WithOpacity(0), ColorFadeCurve = Settle(0, 1),
    };

    /// <summary>Becomes opaque quickly, so that the background hardly shows through while the screen grows.</summary>
    private static TransitionConfigTimeline PopIn(TransitionConfigType type) =>
        new()
        {
            Type = type,
            Timeline = Pop(MotionStyle.PopIn, MotionStyle.PopInScale, fromOpacity: 0, toOpacity: 1, TweenType.CubicEaseOut),
        };

    /// <summary>Only fades.</summary>
    private static TransitionConfigTimeline PopOut(TransitionConfigType type) =>
        new() { Type = type, Timeline = Pop(MotionStyle.PopOut, fromScale: 1, fromOpacity: 1, toOpacity: 0, TweenType.QuadraticEaseIn) };

    private static Timeline Pop(float seconds, float fromScale, float fromOpacity, float toOpacity, TweenType fading)
    {
        var scale = new ScaleTweenTrack(TimelineTransitionHelper.Screen);
        var fade = new CanvasGroupControlTweenTrack(TimelineTransitionHelper.ScreenGroup);
        scale.Clips.Add(new ScaleTweenClip
        {
            Length = seconds,
            StartScale = new(fromScale),
            TweenConfig = new() { CustomCurve = CurveOf(MotionStyle.PopInEase) },
        });
        fade.Clips.Add(new CanvasGroupControlTweenClip
        {
            Length = seconds,
            StartAlpha = fromOpacity,
            EndAlpha = toOpacity,
            TweenConfig = new() { TweenType = fading },
        });
        return new(scale, fade);
    }

    /// <summary>Covers most of the distance at once, and ends softly.</summary>
    private static Curve Settle(float from, float to) => CurveOf(MotionStyle.SlideEase, from, to);

    private static Curve Leave(float from, float to) => new(new CurveKey(0, from), new CurveKey(1, to, 2 * (to - from), 0));

    private static Curve CurveOf(Ease ease, float from = 0, float to = 1)
    {
        const int pieces = 12;
        const float step = 0.001f;
        return new([.. Enumerable.Range(0, pieces + 1).Select(i => (float)i / pieces)
            .Select(time => new CurveKey(time, At(time), Slope(time), Slope(time)))]);

        float At(float time) => from + (to - from) * ease.At(time);

        float Slope(float time)
        {
            var (before, after) = (Math.Max(time - step, 0), Math.Min(time + step, 1));
            return (At(after) - At(before)) / (after - before);
        }
    }
}
