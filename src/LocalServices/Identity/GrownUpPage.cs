using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Identity;

/// <summary>
/// The page at a service's own address, on which grown-ups decide something. Browsers keep the address, and children find it, so the
/// question for grown-ups stands before it.
/// </summary>
/// <param name="show">Makes the page, as it is after the form that was sent; that is empty before the first one.</param>
/// <param name="take">Does what a form of the page says, and returns whether nothing is left to decide there.</param>
/// <param name="typed">The fields that people fill in there.</param>
internal sealed class GrownUpPage(
    IdentityService identity, string address, Func<PageTexts, IFormCollection, IResult> show, Predicate<IFormCollection> take,
    params string[] typed)
{
    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/", (HttpRequest http) => Open(PageTexts.For(http), FormCollection.Empty));
        routes.MapPost("/", async (HttpRequest http) =>
            Open(PageTexts.For(http), http.HasFormContentType ? await http.ReadFormAsync() : FormCollection.Empty));
    }

    /// <param name="place">The part of the page to which the answer scrolls, as "#id".</param>
    public Markup Form(PageTexts texts, Markup content, string place = "") =>
        Markup.Of($"""<form action="{texts.Lead(address + "/")}{place}" method="post">{content}</form>""");

    private IResult Open(PageTexts texts, IFormCollection form)
    {
        var question = identity.GrownUpQuestion;
        return question.IsSettled(form) ? show(texts, form)
            : question.Open(new(address + "/", texts, sum => Form(texts, sum), typed), form, () =>
            {
                question.Once(form, () =>
                {
                    if (take(form)) question.Settle(form);
                });
                return show(texts, form);
            });
    }
}
