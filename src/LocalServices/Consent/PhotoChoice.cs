using LocalServices.Identity;
using LocalServices.Pages;
using Microsoft.AspNetCore.Http;

namespace LocalServices.Consent;

/// <summary>
/// Whether others may see an account's photos: the answer of a grown-up. The question about usage data is the app's own, and is not asked
/// here.
/// </summary>
internal static class PhotoChoice
{
    private const string Yes = "yes", No = "no";

    /// <summary>The first button is what the Enter key presses. It is off, so that nobody says yes by choosing a name with the keyboard.</summary>
    public static Markup Buttons(PageTexts texts) => Markup.Of($"""
        <button disabled hidden></button><button class="main" name="photos" value="{Yes}">{texts["Allow"]}</button><button name="photos"
            value="{No}">{texts["Refuse"]}</button>
        """);

    /// <summary>Keeps which button was pressed, and returns whether it was the yes.</summary>
    public static bool Keep(AccountStore accounts, Account account, IFormCollection form)
    {
        var isAllowed = form["photos"] == Yes;
        accounts.Save(account with { MaySharePhotos = isAllowed });
        return isAllowed;
    }

    public static IResult Thank(PageTexts texts, Account account, bool isAllowed) =>
        Page.Show(texts, texts["ThanksTitle"], texts[isAllowed ? "ThanksForYes" : "ThanksForNo", account.Nickname]);
}
