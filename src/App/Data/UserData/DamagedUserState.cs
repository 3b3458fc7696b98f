using System.Text.RegularExpressions;
using App.Data.Serialization;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>Reads what is left of a damaged user's file.</summary>
internal static partial class DamagedUserState
{
    private const string Coins = "_totalCoinCount", UnsentCoins = "_totalCoinCountSinceLastSync", Ledger = "_cloudLedger";

    /// <summary>Reads all entries except for the damaged ones and those that have another form in that version.</summary>
    public static UserStateStore Salvage(string text)
    {
        var (store, found) = (new UserStateStore(), new Dictionary<string, string>());
        foreach (Match entry in Entry().Matches(text))
            if (TryFill(store, entry.Value)) found[entry.Groups[1].Value] = entry.Groups[2].Value;
        // Without the ledger, a sync would add the coins that the cloud already has to themselves.
        if (!found.ContainsKey(Ledger) && found.GetValueOrDefault("_userHasLoggedInEver") == "true")
            TryFill(store, $"\"{Coins}\": {found.GetValueOrDefault(UnsentCoins, "0")}");
        return store;
    }

    private static bool TryFill(UserStateStore store, string entry)
    {
        try { WithoutNulls.Fill(store, $"{{{entry}}}", PersistedFields.Settings); }
        catch (JsonException) { return false; }
        return true;
    }

    /// <summary>
    /// Finds each entry that is followed by another one or by the end. Entries are indented by two spaces, and everything inside them by
    /// more.
    /// </summary>
    [GeneratedRegex("""^  "(\w*)": (.*?)(?=,?\r?\n(?:  "|\}))""", RegexOptions.Multiline | RegexOptions.Singleline)]
    private static partial Regex Entry();
}
