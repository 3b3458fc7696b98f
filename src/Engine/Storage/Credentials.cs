using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Engine.Time;

namespace Engine.Storage;

/// <summary>
/// Stores secrets by key: in the system's secret store or, if there is none, in an encrypted file beside its key. Only the user can read
/// the files. The store may be slow, or ask for its password: each change is therefore on the disk first, and moves on beside the main
/// thread.
/// </summary>
public static class Credentials
{
    /// <summary>What the file has in place of a secret that is to be deleted in the system's store, too.</summary>
    private const string Deleted = "";

    private static readonly Encoding utf8 = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false);
    private static readonly Lock gate = new();

    /// <summary>What the system's store has answered in this run; null for a secret that it does not have.</summary>
    private static readonly Dictionary<string, string?> answers = [];

    private static Vault vault = new();

    /// <summary>Whether there is no system's store, or the user has not opened it. Then this run asks no further.</summary>
    private static bool isStoreClosed;

    /// <summary>Ends when the system's store has all that has been changed until now, or has refused it.</summary>
    internal static Task Moving { get; private set; } = Task.CompletedTask;

    /// <summary>The command-line program that accesses the system's store. A hand-driven run does not use the store.</summary>
    internal static string? StoreProgram { get; set; }

    /// <summary>
    /// How long the store may take for each answer; null for a minute. It may ask for its password, which a child does not know, and the
    /// question may be out of sight.
    /// </summary>
    internal static TimeSpan? Patience { get; set; }

    static Credentials() => StaticState.Cleared += static () =>
    {
        (StoreProgram, Patience) = (null, null);
        Moving = Task.CompletedTask;
        Forget();
    };

    private static string? Program => StoreProgram ?? (Clock.IsHandDriven ? null : "secret-tool");

    /// <summary>
    /// Asks the system's store for all secrets that it has, so that <see cref="Get"/> need not wait for it. Ends when it has answered,
    /// which may take until the user has typed the store's password, or after <see cref="Patience"/>.
    /// </summary>
    /// <param name="former">A secret that earlier versions have stored without a note in the file.</param>
    public static async Task Open(string former)
    {
        if (Program is null) return;
        string[] keys;
        lock (gate) keys = [.. vault.Content.Keys.Prepend(former).Distinct().Where(static key => vault.Content.GetValueOrDefault(key) is null)];
        await Task.Run(() => { foreach (var key in keys) Ask(key); });
        lock (gate) Move();
    }

    public static string? Get(string key)
    {
        lock (gate)
        {
            if (!vault.Content.TryGetValue(key, out var secret)) return null;
            if (secret is not null) return secret == Deleted ? null : secret;
        }
        return Ask(key);
    }

    /// <summary>Stores a secret. While it cannot be written, it is kept in memory, and written as soon as that works.</summary>
    public static void Set(string key, string secret)
    {
        lock (gate)
        {
            vault.Change(secrets => secrets[key] = secret);
            vault.Save();
            Move();
        }
    }

    public static void Delete(string key)
    {
        lock (gate)
        {
            if (!vault.Content.ContainsKey(key)) return;
            vault.Change(secrets =>
            {
                if (Program is null) secrets.Remove(key);
                else secrets[key] = Deleted;
            });
            if (!vault.Save()) vault.DeleteOutdated();
            Move();
        }
    }

    /// <summary>Writes what could not be written until now.</summary>
    internal static void Flush() => SaveWaiting();

    /// <summary>Discards all secrets in memory; the next access reads them from the user's folder, which may have changed.</summary>
    internal static void Forget()
    {
        lock (gate)
        {
            (vault, isStoreClosed) = (new(), false);
            answers.Clear();
        }
    }

    private static bool SaveWaiting()
    {
        lock (gate) return vault.SaveWaiting();
    }

    /// <summary>Asks the system's store for a secret, once.</summary>
    private static string? Ask(string key)
    {
        Vault own;
        lock (gate)
        {
            if (answers.TryGetValue(key, out var known) || isStoreClosed) return known;
            own = vault;
        }
        var found = Run("lookup", key);
        lock (gate)
        {
            if (vault != own || !answers.TryAdd(key, found)) return found;
            var isNoted = own.Content.ContainsKey(key);
            if (found is null) isStoreClosed |= isNoted;
            else if (!isNoted) own.Change(secrets => secrets[key] = null);
            return found;
        }
    }

    /// <summary>Lets the system's store have what the file has.</summary>
    private static void Move()
    {
        if (Program is null || isStoreClosed) return;
        var own = vault;
        Moving = Moving.ContinueWith(_ => { while (MoveOne(own)) { } }, TaskScheduler.Default);
    }

    /// <summary>Returns false if there is nothing left to move, or no way.</summary>
    private static bool MoveOne(Vault own)
    {
        string key;
        string? secret;
        lock (gate)
        {
            if (vault != own || isStoreClosed) return false;
            (key, secret) = own.Content.FirstOrDefault(static one => one.Value is not null);
        }
        if (secret is null) return false;
        var hasMoved = (secret == Deleted ? Run("clear", key) : Run("store", key, secret)) is not null;
        lock (gate)
        {
            if (vault != own) return false;
            isStoreClosed = !hasMoved;
            if (!hasMoved || own.Content[key] != secret) return hasMoved; // it may have changed meanwhile
            answers[key] = secret == Deleted ? null : secret;
            own.Change(secrets =>
            {
                if (secret == Deleted) secrets.Remove(key);
                else secrets[key] = null;
            });
            own.Save();
            return true;
        }
    }

    /// <summary>Runs a command of the system's store and returns its output; null if the store is missing or refuses.</summary>
    private static string? Run(string operation, string key, string? secret = null)
    {
        if (Program is not { } program) return null;
        var start = new ProcessStartInfo(program)
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            StandardInputEncoding = utf8,
            StandardOutputEncoding = utf8,
        };
        start.ArgumentList.Add(operation);
        if (secret is not null) start.ArgumentList.Add("--label=Companion");
        foreach (var part in (string[])["folder", Folders.User, "key", key]) start.ArgumentList.Add(part);
        try
        {
            using var process = Process.Start(start)!;
            process.StandardInput.Write(secret);
            process.StandardInput.Close();
            var answer = process.StandardOutput.ReadToEndAsync();
            var patience = Patience ?? TimeSpan.FromMinutes(1);
            if (answer.Wait(patience) && process.WaitForExit(patience)) return process.ExitCode == 0 ? answer.Result : null;
            process.Kill();
            lock (gate) isStoreClosed = true;
            return null;
        }
        catch (Exception error) when (error is System.ComponentModel.Win32Exception or IOException) { return null; }
    }

    /// <summary>The encrypted file. A secret that is in the system's store has no value here.</summary>
    private sealed class Vault : KeptFile<Dictionary<string, string?>>
    {
        private const int KeyLength = 32, NonceLength = 12, TagLength = 16;

        private readonly LaterSave later = new(Credentials.SaveWaiting);

        protected override string Place => Path.Combine(Folders.User, "credentials");
        private static string KeyFile => Path.Combine(Folders.User, "credentials.key");

        /// <summary>
        /// A full disk still lets files be deleted: a user who has signed out must not be signed in again at the next start. All other
        /// secrets can be fetched again, if the program ends before they are written.
        /// </summary>
        public void DeleteOutdated()
        {
            try { SafeFile.Delete(Place); }
            catch (Exception error) when (SafeFile.IsOutOfReach(error))
            {
                EngineLog.Warning($"{Place} still has old secrets: {error.Message}");
            }
        }

        protected override Dictionary<string, string?> Read()
        {
            var file = File.ReadAllBytes(Place);
            using var cipher = new AesGcm(FindKey() ?? throw new InvalidDataException("Its key is missing."), TagLength);
            var plain = new byte[file.Length - NonceLength - TagLength];
            cipher.Decrypt(file.AsSpan(0, NonceLength), file.AsSpan(NonceLength + TagLength), file.AsSpan(NonceLength, TagLength), plain);
            return JsonSerializer.Deserialize<Dictionary<string, string?>>(plain)!;
        }

        protected override void Write(Dictionary<string, string?> content)
        {
            if (FindKey() is not { } key)
            {
                SafeFile.Write(KeyFile, key = RandomNumberGenerator.GetBytes(KeyLength));
                SafeFile.KeepCopy(KeyFile);
            }
            using var cipher = new AesGcm(key, TagLength);
            var plain = JsonSerializer.SerializeToUtf8Bytes(content);
            var nonce = RandomNumberGenerator.GetBytes(NonceLength);
            var (tag, body) = (new byte[TagLength], new byte[plain.Length]);
            cipher.Encrypt(nonce, plain, body, tag);
            SafeFile.Write(Place, [.. nonce, .. tag, .. body]);
        }

        protected override void HasMissed() => Loop.Post(later.Ask); // secrets are also written on other threads

        private static byte[]? FindKey() => SafeFile.Read(KeyFile,
            static bytes => bytes.Length == KeyLength ? bytes : throw new InvalidDataException("It is no key."));
    }
}
