/*
 * Opens the age gate window in two ways and operates it by finding its controls by name in the
 * scene. The buttons that choose a year or press something need the window to be open first.
 */
using Engine.Controls;
using Engine.Objects;

namespace Gallery.ServiceSdk;

public sealed class AgeGatePage : SdkPage
{
    public override string Title => "The question for the year of birth, and what may be counted";

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Open", Open), new("Year 1987", () => Choose(1987)), new("Year 2018", () => Choose(2018)),
        new("Confirm", () => Press("Confirm")), new("Accept numbers", () => Press("Accept")), new("More", ShowMore),
        new("Policy", () => Press("PrivacyPolicy")),
        new("In the settings", () => Windows.OfferAgeGateWindow(static _ => { }, closeCurrent: true, useParentalGate: false)),
    ];

    protected override void Open() => Windows.OpenAgeGateWindow(static _ => { }, closeCurrent: false, useParentalGate: false);

    /// <summary>
    /// Throws if no slider is in the scene, so the window must already stand at the slider.
    /// </summary>
    private static void Choose(int year) => Scenes.FindObject("Slider")!.Get<Slider>()!.Value = year;

    /// <summary>
    /// Skips any section that is not found, so it does nothing while the window is closed.
    /// </summary>
    private static void ShowMore()
    {
        foreach (var name in (string[])["Necessary", "Optional"]) Scenes.FindObject(name)?.Child("Head/Words")?.Get<Button>()?.Click();
    }
}
