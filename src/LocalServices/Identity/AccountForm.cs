using System.Net.Mail;
using LocalServices.Pages;

namespace LocalServices.Identity;

/// <summary>What people tell of themselves when they make or change an account.</summary>
internal static class AccountForm
{
    public static Markup NicknameField(PageTexts texts, string nickname) => Markup.Of($"""
        <label>{texts["Nickname"]}<input name="nickname" required maxlength="{$"{Account.LongestName}"}"
            {Focus(nickname)}autocomplete="off" value="{nickname}"></label>
        """);

    public static Markup EmailField(PageTexts texts, string? email) =>
        Markup.Of($"""<label>{texts["Email"]}<input name="email" type="email" required {Focus(email)}value="{email}"></label>""");

    /// <summary>What is to be said of the answers; null if they are good.</summary>
    /// <param name="email">Null for children, who need none.</param>
    public static string? FaultIn(PageTexts texts, string nickname, string? email) =>
        nickname.Length is 0 or > Account.LongestName ? texts["NicknameFault"]
        : email is not null && !IsEmail(email) ? texts["EmailFault"]
        : null;

    public static bool IsEmail(string text) => MailAddress.TryCreate(text, out var address) && address.Address == text;

    /// <summary>The first empty field has the focus. In others the Enter key would save the page before anybody has read it.</summary>
    private static Markup Focus(string? text) => new(string.IsNullOrEmpty(text) ? "autofocus " : "");
}
