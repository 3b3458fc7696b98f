/*
 * Builds the consent step of the age gate and reports one yes or no about anonymous statistics.
 * Decline and accept only move a selection, kept in isAccepted and shown by swapping the looks of
 * the two buttons; the three lower buttons end in Finish, which settles the selection and raises
 * Accepted. The edit button just raises EditAsked and leaves the rest to the listener. Created
 * makes the controls, so it must have run before Begin or ShowTexts, and Year must be set before
 * ShowTexts, which writes it into the header.
 */
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace ServiceSdk.Windows;

/// <summary>Where a grown-up chooses which statistics may be collected. Only the necessary ones are on by default.</summary>
internal sealed class ConsentPage : Component
{
    private const string Pencil = "M8 40 L11 29 L31 9 A5 5 0 0 1 39 17 L19 37 Z M27 13 L35 21";
    private static readonly ButtonLook chosen = new(Look.Now.Accent, Look.Now.AccentLip, Color.White),
        other = new(Look.Now.Track, Look.Now.Line, Look.Now.Faint);

    private Label title = null!, year = null!, body = null!, always = null!;
    private ConsentItem necessary = null!, optional = null!;
    private Button decline = null!, accept = null!, acceptNecessary = null!, acceptSelected = null!, acceptAll = null!;
    /// <summary>
    /// What acceptSelected will report. It starts as false, which matches the looks that Created
    /// gives to decline and accept; after that only Choose changes it, so value and looks stay in
    /// step.
    /// </summary>
    private bool isAccepted;

    /// <summary>Raised with whether anonymous statistics may be collected.</summary>
    public event Action<bool>? Accepted;
    public event Action? EditAsked;

    public int Year { get; set; }

    public void Begin()
    {
        necessary.IsOpen = optional.IsOpen = false;
        // Back to declined, so that a selection from an earlier visit is not carried over.
        Choose(false);
    }

    public void ShowTexts(Func<string, string> textOf)
    {
        title.Text = textOf("AgeGate/ConsentTitle");
        body.Text = textOf("AgeGate/ConsentBody");
        always.Text = textOf("AgeGate/AlwaysEnabled");
        // The text carries the marker [$] where the year belongs: with Year 1985, "Born in [$]"
        // would become "Born in 1985". A later change of Year shows only after another call.
        year.Text = textOf("AgeGate/BornIn").Replace("[$]", $"{Year}", StringComparison.Ordinal);
        necessary.ShowTexts(textOf("AgeGate/NecessaryTitle"), textOf("AgeGate/NecessaryBody"), textOf("AgeGate/ShowMore"),
            textOf("AgeGate/ShowLess"));
        optional.ShowTexts(textOf("AgeGate/OptionalTitle"), textOf("AgeGate/OptionalBody"), textOf("AgeGate/ShowMore"),
            textOf("AgeGate/ShowLess"));
        BirthYearPage.SetText(acceptNecessary, textOf("AgeGate/AcceptNecessary"));
        BirthYearPage.SetText(acceptSelected, textOf("AgeGate/AcceptSelected"));
        BirthYearPage.SetText(acceptAll, textOf("AgeGate/AcceptAll"));
    }

    protected override void Created() => Lifecycle.Build(() =>
    {
        Object.Add<Column>(column => (column.Spacing, column.StretchesWidth) = (SdkWindow.Choose(16, 8), true));
        var head = Object.Put<Row>("Head", row => (row.Spacing, row.Align) = (12, Align.Middle)).Object;
        title = head.PutLabel("Title", "", SdkWindow.Choose(28, 20), 700);
        title.Object.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (0, 1));
        year = head.PutLabel("Year", "", SdkWindow.Choose(18, 16), 700);
        (year.Tint, year.Wraps) = (Look.Now.AccentLip, false);
        var edit = head.PutRoundButton("Edit", Pencil, new(Look.Now.Choice, Look.Now.WhiteLip, Look.Now.AccentLip));
        edit.Clicked += () => EditAsked?.Invoke();

        var room = Object.PutScrollView("Room");
        room.Object.Add<ScrollRoom>(size => (size.View, size.Most) = (room, SdkWindow.Choose(420, 208)));
        ScrollHint.Put(room, Color.White);
        room.Content!.Get<Column>()!.Spacing = SdkWindow.Choose(16, 8);
        body = room.Content.PutLabel("Body", "", SdkWindow.Choose(20, 16));
        necessary = ConsentItem.Put(room.Content, "Necessary");
        // Stands where the optional item has its two buttons: the necessary statistics cannot be
        // declined here.
        always = necessary.Side.PutLabel("Always", "", 16, 700);
        (always.Tint, always.Wraps) = (Look.Now.GoodLip, false);
        optional = ConsentItem.Put(room.Content, "Optional");
        decline = optional.Side.PutRoundButton("Decline", LineIcon.Cross, chosen);
        accept = optional.Side.PutRoundButton("Accept", LineIcon.Check, other);
        decline.Clicked += () => Choose(false);
        accept.Clicked += () => Choose(true);

        var steps = Object.Put<Row>("Steps", row =>
        {
            row.Spacing = 12;
            row.Padding = new(0, SdkWindow.Choose(8, 0), 0, (int)Button.Lip);
        }).Object;
        acceptNecessary = steps.PutButton("AcceptNecessary", " ");
        acceptSelected = steps.PutButton("AcceptSelected", " ");
        acceptAll = steps.PutButton("AcceptAll", " ", ButtonLook.Main);
        foreach (var button in (Button[])[acceptNecessary, acceptSelected, acceptAll])
        {
            // No width of their own but equal flexible shares, so the three buttons divide the row
            // evenly, however long their texts are.
            button.Object.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (0, 1));
            button.Content!.Get<Row>()!.Padding = Padding.Sides(12);
            button.Content.FindBelow<Label>(Inactive.Include)!.Size = SdkWindow.Choose(20, 16); // all alike, also in long languages
        }
        acceptNecessary.Clicked += () => Finish(false);
        // Reads the field at the time of the click, not when the page is built, and so reports the
        // latest selection.
        acceptSelected.Clicked += () => Finish(isAccepted);
        acceptAll.Clicked += () => Finish(true);
        return Object;
    });

    private void Finish(bool isAccepted)
    {
        // Selection first, so that a listener finds the page already showing the decision, also
        // when acceptAll overrules a selected decline.
        Choose(isAccepted);
        Accepted?.Invoke(isAccepted);
    }

    private void Choose(bool isAccepted)
    {
        this.isAccepted = isAccepted;
        (decline.Look, accept.Look) = isAccepted ? (other, chosen) : (chosen, other);
    }
}
