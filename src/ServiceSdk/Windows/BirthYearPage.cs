using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace ServiceSdk.Windows;

/// <summary>Where the year of birth is chosen. The present year is not accepted as an answer.</summary>
internal sealed class BirthYearPage : Component
{
    private const int OldestAge = 100;
    private const string Earlier = "M30 12 L18 24 L30 36", Later = "M18 12 L30 24 L18 36";
    private static readonly ButtonLook link = new(Color.Clear, Color.Clear, Look.Now.Focus),
        step = new(Look.Now.Choice, Look.Now.WhiteLip, Look.Now.AccentLip);

    private Label title = null!, body = null!;
    private YearCarousel carousel = null!;
    private Slider slider = null!;
    private Button earlier = null!, later = null!, policy = null!, confirm = null!;
    private int thisYear;
    private bool isRevisited;

    public event Action<int>? Confirmed;
    public event Action? PolicyAsked;

    private int SelectedYear => (int)slider.Value;

    public void Begin(int thisYear)
    {
        this.thisYear = thisYear;
        isRevisited = false;
        (carousel.First, carousel.Last) = (thisYear - OldestAge, thisYear);
        (slider.Low, slider.High) = (thisYear - OldestAge, thisYear);
        slider.SetSilently(thisYear);
        carousel.GoTo(thisYear, seconds: 0);
        ShowSelection();
    }

    public void ShowTexts(Func<string, string> textOf)
    {
        (title.Text, body.Text) = (textOf("AgeGate/BornTitle"), textOf("AgeGate/BornBody"));
        SetText(policy, textOf("AgeGate/PrivacyPolicy"));
        SetText(confirm, textOf(isRevisited ? "AgeGate/Save" : "AgeGate/Confirm"));
    }

    protected override void Created() => Lifecycle.Build(() =>
    {
        Object.Add<Column>(column => (column.Spacing, column.StretchesWidth) = (SdkWindow.Choose(16, 8), true));
        title = Object.PutLabel("Title", "", SdkWindow.Choose(40, 24), 700);
        body = Object.PutLabel("Body", "", SdkWindow.Choose(20, 16));
        title.Align = body.Align = TextAlign.Centre;

        var years = Object.Put<Row>("Years", row => (row.Spacing, row.Align) = (16, Align.Middle)).Object;
        earlier = years.PutRoundButton("Earlier", Earlier, step);
        var window = new SceneObject("Carousel", years);
        window.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth, hints.Height) = (0, 1, SdkWindow.Choose(88, 60)));
        carousel = window.Add<YearCarousel>(made => (made.Step, made.Size) = SdkWindow.Choose((88f, 48f), (66f, 36f)));
        carousel.Chosen += year => slider.Value = year;
        later = years.PutRoundButton("Later", Later, step);
        earlier.Clicked += () => slider.Value--;
        later.Clicked += () => slider.Value++;

        slider = Object.PutSlider("Slider");
        slider.WholeSteps = true;
        slider.Changed += year =>
        {
            carousel.GoTo((int)year);
            ShowSelection();
        };

        var steps = Object.Put<Row>("Steps", row =>
        {
            row.Spacing = 16;
            row.Padding = new(0, SdkWindow.Choose(8, 0), 0, (int)Button.Lip);
        }).Object;
        policy = steps.PutButton("PrivacyPolicy", " ", link);
        policy.Object.Add<PressShrink>();
        confirm = steps.PutButton("Confirm", " ", ButtonLook.Main);
        foreach (var button in (Button[])[policy, confirm]) button.Object.Add<SizeHints>(hints =>
        {
            hints.Width = 0;
            hints.FlexibleWidth = 1;
        });
        confirm.Clicked += () =>
        {
            isRevisited = true;
            Confirmed?.Invoke(SelectedYear);
        };
        policy.Clicked += () => PolicyAsked?.Invoke();
        return Object;
    });

    private void ShowSelection()
    {
        confirm.Usable = SelectedYear != thisYear;
        (earlier.Usable, later.Usable) = (SelectedYear > slider.Low, SelectedYear < slider.High);
    }

    internal static void SetText(Button button, string text) => button.Content!.FindBelow<Label>(Inactive.Include)!.Text = text;
}
