using Engine.Storage;
using ProductGlue;
using ProductGlue.Progress;

namespace App.Data;

/// <summary>
/// The steps that were built of each set. The building instructions themselves keep them, for the user that they are told; this class keeps
/// those of all accounts on this device apart, as <see cref="UserData.OwnerRoom"/> does with everything else. After a sign-out the steps
/// stay on display, but only what is built from then on goes to the account that signs in next.
/// </summary>
public static class BuildingProgress
{
    private const string AccountKey = "BuilderAccount", PresenceKey = "BuilderPresence";

    private enum Presence
    {
        SignedIn,

        /// <summary>The user has signed out, and no steps were needed since.</summary>
        SignedOut,

        /// <summary>A copy of the account's steps is on display.</summary>
        Shown,
    }

    /// <summary>The user for whom the instructions store the steps now. A visit keeps it until its end.</summary>
    public static string UserId
    {
        get
        {
            GiveLateSteps();
            // Not copied earlier, as the account also gets the steps of a visit during which it was signed out.
            if (State == Presence.SignedOut)
            {
                SkuProgressUsers.Copy(Account, SkuProgressUsers.Nobody);
                Keep(Account, Presence.Shown);
            }
            return Account.Length > 0 && State == Presence.SignedIn ? Account : SkuProgressUsers.Nobody;
        }
    }

    /// <summary>Empty until a user has signed in. Not in the preferences of older apps, which kept all steps for nobody.</summary>
    private static string Account => SavedValues.Text(AccountKey);
    private static Presence State => (Presence)SavedValues.Number(PresenceKey);

    /// <summary>
    /// Older apps kept the steps of all children together. Each account on this device gets those of its sets, and those of sets that
    /// nobody has any more.
    /// </summary>
    /// <param name="shown">The account whose progress is on display; empty if there is none.</param>
    /// <param name="setsOf">The sets that an account has collected.</param>
    public static void Divide(IReadOnlyCollection<string> accounts, string shown, Func<string, HashSet<string>> setsOf)
    {
        if (accounts.Count < 2 || SavedValues.Has(AccountKey)) return;
        var sets = accounts.ToDictionary(static account => account, setsOf);
        foreach (var (account, own) in sets)
            SkuProgressUsers.Copy(SkuProgressUsers.Nobody, account,
                set => own.Contains(set) || sets.Values.All(others => !others.Contains(set)));
        if (shown.Length > 0) SkuProgressUsers.Delete(SkuProgressUsers.Nobody);
        Keep(shown, shown.Length > 0 ? Presence.SignedOut : Presence.SignedIn);
    }

    public static void SignIn(string account)
    {
        if (Account == account && State == Presence.SignedIn) return;
        GiveLateSteps();
        if (Account.Length == 0 || State == Presence.Shown) SkuProgressUsers.Give(account, withAll: !SavedValues.Has(AccountKey));
        Keep(account, Presence.SignedIn);
    }

    /// <param name="owner">The account whose progress is on display; empty if there is none.</param>
    public static void SignOut(string owner)
    {
        if (Account.Length > 0)
        {
            if (State == Presence.SignedIn) Keep(Account, Presence.SignedOut);
        }
        else if (owner.Length > 0)
        {
            SkuProgressUsers.Copy(SkuProgressUsers.Nobody, owner);
            Keep(owner, Presence.Shown);
        }
    }

    /// <summary>Resets the steps on display. Those of accounts that are not signed in stay.</summary>
    public static void ResetAll() => QelZorvManager.DeleteAllProgress(UserId);
    public static void Reset(string sku) => QelZorvManager.DeleteSkuProgress(sku, UserId);

    /// <summary>Resets one of the models that a set consists of.</summary>
    public static void ResetModel(string sku, string subModel) =>
        QelZorvManager.DeleteSubModelProgress(new() { Id = sku }, subModel, UserId);

    /// <summary>Deletes all steps of an account that no longer exists, also those on display.</summary>
    public static void Forget(string account)
    {
        SkuProgressUsers.Delete(account);
        if (Account != account) SavedValues.Flush();
        else
        {
            SkuProgressUsers.Delete(SkuProgressUsers.Nobody);
            Keep("", Presence.SignedIn);
        }
    }

    /// <summary>
    /// A visit that began before the user has signed in keeps its steps for nobody until it ends: they belong to the user, too. Nobody has
    /// other steps only while no account is known, or after a sign-out.
    /// </summary>
    private static void GiveLateSteps()
    {
        if (Account.Length == 0 || State == Presence.Shown || !SkuProgressUsers.HasAny(SkuProgressUsers.Nobody)) return;
        SkuProgressUsers.Give(Account, withAll: false);
        SavedValues.Flush();
    }

    private static void Keep(string account, Presence presence)
    {
        SavedValues.Set(AccountKey, account);
        SavedValues.Set(PresenceKey, (int)presence);
        SavedValues.Flush();
    }
}
