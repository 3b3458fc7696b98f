/*
 * Serves the pages on which a grown-up reads a child's letter and allows or refuses the sharing of
 * photos. Each route passes through Read, which loads the letter and the child, and then through
 * ForGrownUps, which shows the outcome of an answered letter or leaves it to GrownUpQuestion when
 * the step may run. The steps share a Reader and fall back to one another: Show offers an account
 * if there is no adult, and MakeAccount and Answer return to Show. A valid answer is saved, ends
 * the child's open visits and redirects to the letter.
 */
using LocalServices.Hosting;
using LocalServices.Identity;
using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Consent;

/// <summary>
/// The pages on which a grown-up answers a child's letter. They open in front of the child, who must not answer it alone, or days later.
/// </summary>
internal sealed class LetterPages(ServiceContext context, IdentityService identity, Letters letters, PageVisits visits)
{
    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/letters/{id}", (string id, HttpRequest http) => Read(id, http, ForGrownUps(Show)));
        // Does the same as the GET, but takes the form of the grown-up question, which Matter
        // sends here.
        routes.MapPost("/letters/{id}/open", (string id, HttpRequest http) => Read(id, http, ForGrownUps(Show)));
        routes.MapPost("/letters/{id}/somebody-else", (string id, HttpRequest http) => Read(id, http, ForGrownUps(OfferAccount)));
        routes.MapPost("/letters/{id}/account", (string id, HttpRequest http) => Read(id, http, ForGrownUps(MakeAccount)));
        routes.MapPost("/letters/{id}", (string id, HttpRequest http) => Read(id, http, ForGrownUps(Answer)));
    }

    public string AddressOf(Letter letter, PageTexts texts) => texts.Lead(AddressOf(letter));

    private async Task<IResult> Read(string id, HttpRequest http, Func<Reader, IResult> show)
    {
        // A GET brings no form, so the steps see empty fields on the first page.
        var (texts, form) = (PageTexts.For(http), http.HasFormContentType ? await http.ReadFormAsync() : FormCollection.Empty);
        // A letter is not found once its seven days are over, and the child is missing if the
        // account is gone; both lead to the lost page.
        return letters.Find(id) is { } letter && identity.Accounts.Find(letter.Account) is { } child
            ? show(new(letter, child, form, texts))
            : Page.Lost(texts);
    }

    /// <summary>Once somebody has answered, the letter only says how things stand.</summary>
    private Func<Reader, IResult> ForGrownUps(Func<Reader, IResult> show) => reader =>
        reader.Letter.Answer is not null ? PhotoChoice.Thank(reader.Texts, reader.Child, reader.Child.MaySharePhotos)
        : identity.GrownUpQuestion.Open(Matter(reader), reader.Form, () => show(reader));

    /// <summary>
    /// The three names at the end are the fields that the steps read from the form.
    /// </summary>
    private GrownUpQuestion.Matter Matter(Reader reader) => new(AddressOf(reader.Letter), reader.Texts,
        sum => Markup.Of($"{Form(reader, "/open", sum)}{WayBack(reader)}"), "account", "nickname", "email");

    private IResult Show(Reader reader)
    {
        var texts = reader.Texts;
        var grownUps = identity.Accounts.All.Where(account => account.IsAdult).ToArray();
        // MakeAccount comes back to Show after saving, and by then there is an adult to list.
        if (grownUps.Length == 0) return OfferAccount(reader);
        // Whoever has just made an account answers with it.
        var picked = reader.Field("email") is { Length: > 0 } email && grownUps.FirstOrDefault(account => account.Email == email) is { } own
            ? own.Id
            : reader.Field("account");
        // These fields are posted to the letter's own address, which is the route of Answer.
        var fields = Markup.Of($"{identity.Avatars.ChoiceOf(grownUps, picked, texts)}{PhotoChoice.Buttons(texts)}");
        // Stands in a form of its own, so that pressing it sends neither a picked account nor a
        // yes or no.
        var other = Markup.Of($"""<button class="quiet">{texts["SomebodyElse"]}</button>""");
        return Page.Show(texts, texts["LetterTitle", reader.Child.Nickname], texts["LetterText"],
            Markup.Of($"{Form(reader, "", fields)}{Form(reader, "/somebody-else", other)}{WayBack(reader)}"));
    }

    private IResult OfferAccount(Reader reader) => OfferAccount(reader, reader.Texts["AccountToAnswer"]);

    private IResult OfferAccount(Reader reader, string text)
    {
        var texts = reader.Texts;
        // Filled with what was sent before, so that a fault in one field does not cost the visitor
        // the other.
        var fields = Markup.Of($"""
            {AccountForm.NicknameField(texts, reader.Field("nickname"))}
            {AccountForm.EmailField(texts, reader.Field("email"))}<button class="main">{texts["MakeAccount"]}</button>
            """);
        return Page.Show(texts, texts["LetterTitle", reader.Child.Nickname], text,
            Markup.Of($"{Form(reader, "/account", fields)}{WayBack(reader)}"));
    }

    private IResult MakeAccount(Reader reader)
    {
        var (nickname, email) = (reader.Field("nickname"), reader.Field("email"));
        // The fault takes the place of the usual text on the same page, and nothing is saved.
        if (AccountForm.FaultIn(reader.Texts, nickname, email) is { } fault) return OfferAccount(reader, fault);
        identity.GrownUpQuestion.Once(reader.Form, () =>
        {
            if (identity.Accounts.All.Any(account => account.IsAdult && account.Email == email)) return; // made in another tab
            identity.Accounts.Save(AccountStore.New(nickname, isAdult: true) with { Email = email, IsEmailVerified = true });
        });
        // The form still holds the email, so Show finds the account by it and picks it, whether it
        // was made now or already existed.
        return Show(reader);
    }

    private IResult Answer(Reader reader)
    {
        // Needs both an adult's account and a clear yes or no; otherwise the page comes again with
        // the same account picked. Which adult answered is not stored with the letter.
        if (identity.Accounts.Find(reader.Field("account")) is not { IsAdult: true } || PhotoChoice.Read(reader.Form) is not { } isAllowed)
            return Show(reader);
        // The child is saved before the letter is marked, because the page of an answered letter
        // reads the outcome from the child's account and would otherwise show the old one for a
        // moment.
        identity.Accounts.Save(reader.Child with { MaySharePhotos = isAllowed });
        letters.Answer(reader.Letter, isAllowed);
        identity.GrownUpQuestion.End(AddressOf(reader.Letter)); // the child may ask again
        // The child may have asked in several tabs, and its app may still wait for one.
        visits.EndAll(reader.Child.Id, PhotoChoice.Thank(reader.Texts, reader.Child, isAllowed), ("journey", "ended"));
        // Reloading after the redirect repeats only a GET, which finds the letter answered and
        // shows the outcome.
        return Results.Redirect(AddressOf(reader.Letter, reader.Texts));
    }

    /// <summary>For whoever does not go on here, while the child's app waits.</summary>
    private Markup WayBack(Reader reader) => visits.Find(reader.Letter.Visit)?.Button("back", "Back", "quiet") ?? default;

    /// <summary>
    /// The ending must match a route in Map: "/account" reaches MakeAccount, an empty one reaches
    /// Answer.
    /// </summary>
    private Markup Form(Reader reader, string to, Markup content) =>
        Markup.Of($"""<form method="post" action="{reader.Texts.Lead(AddressOf(reader.Letter) + to)}">{content}</form>""");

    /// <summary>
    /// This plain address also identifies the matter to GrownUpQuestion, so Matter and Answer must
    /// both use it as it is; links and forms pass it through Lead.
    /// </summary>
    private string AddressOf(Letter letter) => $"{context.Address}/letters/{letter.Id}";

    /// <param name="Form">What was sent with the page before; empty for the first.</param>
    private sealed record Reader(Letter Letter, Account Child, IFormCollection Form, PageTexts Texts)
    {
        /// <summary>
        /// A missing field gives an empty string, never null, and " Ann " becomes "Ann".
        /// </summary>
        public string Field(string name) => Form[name].ToString().Trim();
    }
}
