using System.Security.Cryptography;
using LocalServices.Hosting;
using LocalServices.Pages;
using Microsoft.AspNetCore.Http;

namespace LocalServices.Identity;

/// <summary>
/// The question before everything that only grown-ups may do on the pages: a sum that small children cannot do yet, as at the
/// door of the app's area for grown-ups.
/// </summary>
internal sealed class GrownUpQuestion(ServiceContext context)
{
    private const int OperandLimit = 10;
    private const string PassField = "pass";
    private static readonly TimeSpan pageLifetime = TimeSpan.FromMinutes(30);

    private readonly Waiting<string> answers = new(context, pageLifetime), passes = new(context, pageLifetime);

    /// <param name="formWith">Makes the form that goes on, with the sum in it.</param>
    public IResult Ask(PageTexts texts, Func<Markup, Markup> formWith)
    {
        var (a, b) = (RandomNumberGenerator.GetInt32(2, OperandLimit), RandomNumberGenerator.GetInt32(2, OperandLimit));
        var (sum, answer) = RandomNumberGenerator.GetInt32(2) == 0 ? ($"{a} x {b} =", a * b) : ($"{a * b} / {b} =", a);
        return Page.Show(texts, texts["ConsentTitle"], texts["Sum"], formWith(Markup.Of($"""
            <input type="hidden" name="sum" value="{answers.Add($"{answer}")}"><label class="sum">{sum}<input name="answer"
                inputmode="numeric" maxlength="2" required autofocus autocomplete="off"></label>
            <button class="main">{texts["Continue"]}</button>
            """)));
    }

    /// <summary>
    /// Whether the form brings the right answer, also when it is sent twice. Each sum can be guessed once: a wrong answer leads to the
    /// next one.
    /// </summary>
    public bool IsAnswered(IFormCollection? form)
    {
        if (form is null) return false;
        if (answers.Find(form["sum"]) == form["answer"].ToString().Trim()) return true;
        answers.Take(form["sum"]);
        return false;
    }

    /// <summary>A field for the forms that the right answer leads to.</summary>
    public Markup Pass() => Markup.Of($"""<input type="hidden" name="{PassField}" value="{passes.Add("")}">""");

    public bool HasPass(IFormCollection? form) => passes.Find(form?[PassField]) is not null;

    /// <summary>Whether only a grown-up can have sent the form.</summary>
    public bool IsPassed(IFormCollection? form) => HasPass(form) || IsAnswered(form);
}
