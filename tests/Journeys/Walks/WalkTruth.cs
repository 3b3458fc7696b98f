using System.Globalization;
using System.Text.RegularExpressions;
using App;
using App.Field.Home;
using App.Start.Tutorial;
using Engine.Controls;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;
using SkiaSharp;

namespace Journeys.Walks;

/// <summary>
/// What must be so at every moment: there is a way on, there is something to see, no text is missing, nothing is logged as an error. Each
/// kind of walk compares more. Whatever is wrong for longer than a change may take is kept.
/// </summary>
internal abstract partial class WalkTruth(Walk walk)
{
    private readonly Dictionary<string, double> since = [];
    private readonly HashSet<string> now = [];
    private double lastWayOn = Clock.Now, nextPicture = Clock.Now + 6;
    private UiScreenType lastScreen;
    private bool isEmpty;

    /// <summary>
    /// How often all walks have come to each screen and looked for each fault: one that is never looked for is never found.
    /// </summary>
    public static Dictionary<string, int> Looks { get; } = [];

    /// <summary>The faults, by names without details.</summary>
    public Dictionary<string, string> Found { get; } = [];

    protected static UiScreenType Screen => Walk.Screen;

    /// <summary>When the current screen was opened.</summary>
    public double ScreenSince { get; private set; }

    /// <summary>The seconds for which a screen may offer nothing to press.</summary>
    protected virtual double LongestStay => 50;

    public void Check()
    {
        now.Clear();
        HearErrors();
        FollowScreen();
        CheckWayOn();
        CheckTexts();
        CheckPicture();
        CheckSounds();
        CheckMore();
        foreach (var gone in since.Keys.Where(key => !now.Contains(key)).ToArray()) since.Remove(gone);
    }

    /// <summary>Called after a new start of the program, whose clock begins at 0.</summary>
    public virtual void StartAgain()
    {
        since.Clear();
        (lastWayOn, ScreenSince, nextPicture, isEmpty, lastScreen) = (0, 0, 6, false, 0);
    }

    public void Find(string what, string details)
    {
        if (Found.TryAdd(what, details)) walk.Note($"!! {what}: {details.Split('\n')[0]}");
    }

    public void HearErrors()
    {
        foreach (var error in LoggedErrors.Take()) Find("Logged: " + error.Text.Split('\n')[0], error.Text + "\n" + error.Stack);
    }

    protected abstract void CheckMore();

    /// <param name="patience">The seconds after which it counts.</param>
    public void Claim(bool isWrong, string what, double patience, string details = "")
    {
        Looks[what] = Looks.GetValueOrDefault(what) + 1;
        if (!isWrong) return;
        var key = what + details;
        now.Add(key);
        since.TryAdd(key, Clock.Now);
        if (Clock.Now - since[key] >= patience)
            Find(what, string.Create(CultureInfo.InvariantCulture, $"{details} on {Screen} since {since[key]:0.0} s"));
    }

    private void FollowScreen()
    {
        if (Screen == lastScreen) return;
        (lastScreen, lastWayOn, ScreenSince) = (Screen, Clock.Now, Clock.Now);
        Looks[$"→ {Screen}"] = Looks.GetValueOrDefault($"→ {Screen}") + 1;
        walk.Note($"   → {Screen}");
    }

    private void CheckWayOn()
    {
        var isPlaying = Screen == UiScreenType.LevelPlayScreen && walk.Toys.Toys.OfType<Figure>().Any(static figure => figure.IsInLevel);
        if (isPlaying || Pressable.All().Count > 0 || Dialog.IsOpen) lastWayOn = Clock.Now;
        var longest = Screen switch
        {
            UiScreenType.DeviceFlashing => 300,
            UiScreenType.LevelPlayScreen => 90,
            _ => LongestStay,
        };
        Claim(Clock.Now - lastWayOn > longest, $"No way on: {Screen}", 0);
        if (Screen == UiScreenType.FieldUi && !Journey.IsChangingScreen && Scenes.FindAny<SkuContainerView>() is { } field)
            CheckWayToSets(field);
    }

    /// <summary>An empty field has its own way to the catalogue, any other one a yellow button, to which a bubble may point.</summary>
    private void CheckWayToSets(SkuContainerView field)
    {
        var button = field.CatalogueButton.Rect;
        Claim(button.PointToWorld(new(button.Max, 0)).Y > 0 == field.IsEmpty, "Home: no way to the catalogue, or two", 20);
        Claim(field.IsEmpty && Scenes.FindAny<TutorialSpeechBubble>() is { Graphics.Object.Active: true },
            "Home: a bubble points at nothing", 3);
    }

    private void CheckTexts()
    {
        foreach (var label in Scenes.FindAll<Label>())
            if (KeyOfText().IsMatch(label.Text)) Claim(isWrong: true, $"{Screen}: a text without words", 1, label.Text);
    }

    /// <summary>Now and then looks at the whole picture: a page may be there for the program, but not for the eye.</summary>
    private void CheckPicture()
    {
        if (Clock.Now >= nextPicture)
        {
            using var picture = SKBitmap.Decode(Window.DevicePicture());
            HashSet<SKColor> colours = [];
            for (var x = 0; x < picture.Width; x += 8)
                for (var y = 0; y < picture.Height; y += 8) colours.Add(picture.GetPixel(x, y));
            isEmpty = colours.Count < 12;
            nextPicture = Clock.Now + (isEmpty ? 0.5 : 8);
        }
        Claim(isEmpty, $"{Screen}: nothing to see", 4);
    }

    [GeneratedRegex(@"\[\$\]|(MOSK|STORY|ZEKO)[A-Z_]*/")]
    private static partial Regex KeyOfText();
}
