using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Identity;

/// <summary>
/// The page at a service's own address, on which grown-ups decide something. Browsers keep the address, and children find it, so the
/// question for grown-ups stands before it.
/// </summary>
/// <param name="show">Makes the page.</param>
/// <param name="take">Does what a form of the page says, and shows what follows.</param>
internal sealed class GrownUpPage(
    IdentityService identity, string address, Func<PageTexts, IResult> show, Func<IFormCollection, PageTexts, IResult> take)
{
    /// <summary>A secret of the page, which all its forms carry: no other web page can send them.</summary>
    public string Key { get; } = $"{Guid.NewGuid():N}";

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/", (HttpRequest http) => Ask(PageTexts.For(http)));
        routes.MapPost("/", async (HttpRequest http) =>
        {
            var (texts, form) = (PageTexts.For(http), http.HasFormContentType ? await http.ReadFormAsync() : FormCollection.Empty);
            return identity.GrownUpQuestion.IsAnswered(form) ? show(texts)
                : form["key"] == Key ? take(form, texts)
                : Ask(texts);
        });
    }

    public Markup Form(PageTexts texts, Markup content, string look = "") => Markup.Of($"""
        <form method="post" action="{texts.Lead(address + "/")}" class="{look}">
            <input type="hidden" name="key" value="{Key}">{content}</form>
        """);

    private IResult Ask(PageTexts texts) => identity.GrownUpQuestion.Ask(texts, sum =>
        Markup.Of($"""<form method="post" action="{texts.Lead(address + "/")}">{sum}</form>"""));
}
