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

    /// <summary>
    /// The first button is what the Enter key presses. It does nothing, so that nobody says yes by choosing a name with the keyboard.
    /// </summary>
    public static Markup Buttons(PageTexts texts) => Markup.Of($"""
        <button formmethod="dialog" hidden></button>
        <button class="main" name="photos" value="{Yes}">{texts["Allow"]}</button>
        <button name="photos" value="{No}">{texts["Refuse"]}</button>
        """);

    /// <summary>Whether the yes was pressed; null for a form without an answer.</summary>
    public static bool? Read(IFormCollection form) => $"{form["photos"]}" switch { Yes => true, No => false, _ => null };

    public static IResult Thank(PageTexts texts, Account account, bool isAllowed) =>
        Page.Show(texts, texts["ThanksTitle"], texts[isAllowed ? "ThanksForYes" : "ThanksForNo", account.Nickname]);
}
