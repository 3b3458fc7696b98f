/*
 * Builds ready-made tweens for places, rectangles and elements. Each method hands Tween.To a pair
 * of functions that read and write one property, together with the end value and the duration,
 * then ties the tween to its owner with On. The returned tween can be configured further or put
 * into a Sequence.
 */
using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Motion;

/// <summary>The tweens that screens use most. Each ends with its object.</summary>
public static class PlaceMotions
{
    /// <summary>
    /// This one moves Position, whereas ScaleTo and TurnTo change values local to the parent.
    /// </summary>
    public static Tween MoveTo(this Place place, Vector3 end, double seconds) =>
        Tween.To(() => place.Position, value => place.Position = value, end, seconds).On(place.Object);

    public static Tween ScaleTo(this Place place, Vector3 end, double seconds) =>
        Tween.To(() => place.LocalScale, value => place.LocalScale = value, end, seconds).On(place.Object);

    public static Tween ScaleTo(this Place place, float end, double seconds) => place.ScaleTo(new Vector3(end), seconds);

    public static Tween TurnTo(this Place place, Quaternion end, double seconds) =>
        Tween.To(() => place.LocalRotation, value => place.LocalRotation = value, end, seconds).On(place.Object);

    public static Tween SlideTo(this UiRect rect, Vector2 end, double seconds) =>
        Tween.To(() => rect.Position2, value => rect.Position2 = value, end, seconds).On(rect.Object);

    public static Tween GrowTo(this UiRect rect, Vector2 end, double seconds) =>
        Tween.To(() => rect.ExtraSize, value => rect.ExtraSize = value, end, seconds).On(rect.Object);

    public static Tween TintTo(this Element element, Color end, double seconds) =>
        Tween.To(() => element.Tint, value => element.Tint = value, end, seconds).On(element);

    /// <summary>
    /// Each write takes the current Tint and replaces just its opacity, so colour changes made by
    /// other code meanwhile are kept.
    /// </summary>
    public static Tween FadeTo(this Element element, float end, double seconds) =>
        Tween.To(() => element.Tint.A, value => element.Tint = element.Tint.WithOpacity(value), end, seconds).On(element);
}
