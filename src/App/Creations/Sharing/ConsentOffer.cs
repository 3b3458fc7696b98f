using App.AccountService;

namespace App.Creations.Sharing;

/// <summary>What a child reads who needs a grown-up's yes to share photos, and what the button beside it offers.</summary>
internal readonly record struct ConsentOffer(string Description, string Button)
{
    public static ConsentOffer For(Consent consent) => consent switch
    {
        Consent.Refused => new("MOSK_UI/Consent refused", "MOSK_UI/Upgrade account"),
        Consent.Asked => new("MOSK_UI/Email Sent", "MOSK_DEVICE_UPDATE/Resend"), // the grown-up may not have found the e-mail
        _ => new("MOSK_UI/Upgrade account to Share", "MOSK_UI/Upgrade account"),
    };
}
