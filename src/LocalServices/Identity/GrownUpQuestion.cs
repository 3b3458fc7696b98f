using System.Security.Cryptography;
using System.Text;
using LocalServices.Hosting;
using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Identity;

/// <summary>
/// The question before everything that only grown-ups may see or do on the pages: a sum that small children cannot do yet, as at the
/// door of the app's area for grown-ups. Children use the same browser later, so a solved sum opens a single matter, and only for as
/// long as the grown-up is at it.
/// </summary>
internal sealed class GrownUpQuestion(ServiceContext context)
{
    /// <summary>The field by which the forms behind a sum show that it was solved.</summary>
    public const string Key = "key";

    /// <summary>In forms that a page sends by itself: they do not show that a grown-up is still there.</summary>
    private const string UnaskedField = "unasked";

    private const string SumField = "sum", AnswerField = "answer";
    private const int OperandLimit = 10;
    private static readonly TimeSpan pageLifetime = TimeSpan.FromMinutes(30), patience = TimeSpan.FromMinutes(5),
        memory = TimeSpan.FromDays(1);

    /// <summary>By the key of each page that was shown for them. Forms that come too late still get a true answer.</summary>
    private readonly Waiting<Sum> sums = new(context, memory);

    /// <summary>The accounts of grown-ups who have just solved a sum to log in. The app asks them at once whether they share photos.</summary>
    private readonly Waiting<string> newcomers = new(context, patience);

    public void Map(IEndpointRouteBuilder routes) => routes.MapPost("/left", (string page) =>
    {
        // Otherwise the grown-up has only gone on to the next page.
        if (sums.Find(page) is { } sum && sum.LastPage == page) sum.Ends = default;
        return Results.NoContent();
    });

    /// <summary>Shows what is behind the sum if the form comes from there or solves it, or else the sum.</summary>
    public IResult Open(Matter matter, IFormCollection? form, Func<IResult> show) =>
        Find(matter, form) is { } sum ? Enter(matter, form, sum, show) : Ask(matter, form);

    /// <summary>Shows it to whoever comes from the app, which has asked already.</summary>
    public IResult Open(Matter matter, Func<IResult> show) => Enter(matter, form: null, new(matter.Address, ""), show);

    public void Welcome(string account) => newcomers.FindOrAdd(account, () => account);

    /// <summary>Whether nobody but that grown-up can be there. Only the first question after a login is asked without a further sum.</summary>
    public bool HasJustComeIn(string account) => newcomers.Take(account) is not null;

    /// <summary>Does what a form says, but only once: a reload that sends it again must not undo what was decided since.</summary>
    public void Once(IFormCollection form, Action act)
    {
        if (sums.Find(form[Key]) is not { } sum) return;
        lock (sum.Done)
            if (sum.Done.Add(string.Join('&', form))) act();
    }

    /// <summary>Closes it with a form that has settled everything.</summary>
    public void Settle(IFormCollection form)
    {
        if (sums.Find(form[Key]) is { } sum) (sum.Ends, sum.LastForm) = (default, string.Join('&', form));
    }

    /// <summary>Whether that form is sent again, such as by a second press of Enter.</summary>
    public bool IsSettled(IFormCollection form) => sums.Find(form[Key])?.LastForm == string.Join('&', form);

    /// <summary>Closes a matter, in all tabs.</summary>
    /// <param name="address">Names it.</param>
    public void End(string address)
    {
        foreach (var sum in sums.All.Where(sum => sum.Matter == address)) sum.Ends = default;
    }

    /// <summary>Closes it only behind the page that the form comes from.</summary>
    public void Leave(IFormCollection? form)
    {
        if (sums.Find(form?[Key]) is { } sum) sum.Ends = default;
    }

    private Sum? Find(Matter matter, IFormCollection? form)
    {
        if ((sums.Find(form?[Key]) ?? sums.Find(form?[SumField])) is not { } sum) return null;
        if (sum.Matter != matter.Address || sum.Ends <= context.UtcNow) return null;
        if (sum.IsSolved) return sum;
        sum.IsSolved = IsAnswer(form, sum);
        if (!sum.IsSolved) sum.Ends = default; // each sum can be guessed once
        return sum.IsSolved ? sum : null;
    }

    /// <summary>Some keyboards write wide digits.</summary>
    private static bool IsAnswer(IFormCollection? form, Sum sum) =>
        $"{form?[AnswerField]}".Normalize(NormalizationForm.FormKC).Trim() == sum.Answer;

    private IResult Enter(Matter matter, IFormCollection? form, Sum sum, Func<IResult> show)
    {
        sum.IsSolved = true;
        var ends = context.UtcNow + patience;
        if (form?.ContainsKey(UnaskedField) != true || sum.Ends > ends) sum.Ends = ends;
        return Guard(show(), matter, form, sum, Key);
    }

    private IResult Ask(Matter matter, IFormCollection? form)
    {
        var (a, b) = (RandomNumberGenerator.GetInt32(2, OperandLimit), RandomNumberGenerator.GetInt32(2, OperandLimit));
        var (sum, answer) = RandomNumberGenerator.GetInt32(2) == 0 ? ($"{a} x {b} =", a * b) : ($"{a * b} / {b} =", a);
        var texts = matter.Texts;
        var typed = TypedIn(form, matter).Select(static field =>
            Markup.Of($"""<input type="hidden" name="{field.Name}" value="{field.Value}">"""));
        var page = Page.Show(texts, texts["ConsentTitle"], texts[IsWrong(form) ? "SumWrong" : IsDropped(form) ? "SumAgain" : "Sum"],
            matter.Form(Markup.Of($"""
                {Markup.Join(typed)}<label class="sum">{sum}<input name="{AnswerField}"
                    inputmode="numeric" maxlength="2" required autofocus autocomplete="off"></label>
                <button class="main">{texts["Continue"]}</button>
                """)));
        return Guard(page, matter, form, new(matter.Address, $"{answer}") { Ends = context.UtcNow + pageLifetime }, SumField);
    }

    private bool IsWrong(IFormCollection? form) => sums.Find(form?[SumField]) is { } sum && !IsAnswer(form, sum);

    /// <summary>Whether the form says something that is not done, because it comes too late.</summary>
    private bool IsDropped(IFormCollection? form)
    {
        if (form?.ContainsKey(Key) != true) return false;
        if (sums.Find(form[Key]) is not { } sum) return true;
        lock (sum.Done) return !sum.Done.Contains(string.Join('&', form));
    }

    private static IEnumerable<(string Name, string? Value)> TypedIn(IFormCollection? form, Matter matter) =>
        matter.Typed.SelectMany(name => (form?[name] ?? default).Select(value => (name, value)));

    private IResult Guard(IResult result, Matter matter, IFormCollection? form, Sum sum, string field)
    {
        if (result is not Page page) return result;
        var key = sum.LastPage = sums.Add(sum);
        return page with
        {
            Guard = new(matter.Texts.Lead(matter.Address), Page.AddressWith(context.Address + "/left", ("page", key)),
                Markup.Of($"""<input type="hidden" name="{field}" value="{key}">"""),
                Page.AddressWith("", [.. TypedIn(form, matter)])),
        };
    }

    /// <summary>What a grown-up is asked for.</summary>
    /// <param name="Address">Leads to it from outside, and names it.</param>
    /// <param name="Form">Makes the form that goes on, with the sum in it.</param>
    /// <param name="Typed">The fields that are kept for the page behind the sum, if somebody was there for too long.</param>
    public sealed record Matter(string Address, PageTexts Texts, Func<Markup, Markup> Form, params string[] Typed);

    private sealed class Sum(string matter, string answer)
    {
        public string Matter => matter;
        public string Answer => answer;
        public bool IsSolved { get; set; }
        public DateTime Ends { get; set; }

        /// <summary>The key of the page that was shown last.</summary>
        public string LastPage { get; set; } = "";

        public string? LastForm { get; set; }

        /// <summary>What its forms have said.</summary>
        public HashSet<string> Done { get; } = [];
    }
}
