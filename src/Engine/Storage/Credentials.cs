using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Engine.Time;

namespace Engine.Storage;

/// <summary>
/// Stores secrets by key: in the system's secret store or, if there is none, in an encrypted file beside its key. Only the user can read
/// the files.
/// </summary>
public static class Credentials
{
    private const int KeyLength = 32;
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(10);
    private static readonly Encoding utf8 = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false);
    private static readonly Lock gate = new();

    private static string VaultFile => Path.Combine(Folders.User, "credentials");
    private static string KeyFile => Path.Combine(Folders.User, "credentials.key");

    /// <summary>The command-line program that accesses the system's store. A hand-driven run does not use the store.</summary>
    internal static string? StoreProgram { get; set; }

    static Credentials() => StaticState.Cleared += static () => StoreProgram = null;

    public static string? Get(string key)
    {
        // A secret in the file was stored while the system's store was not available, and is newer than the one in the store.
        lock (gate) return SafeFile.TryRead(VaultFile, Open)?.GetValueOrDefault(key) ?? Ask("lookup", key);
    }

    /// <summary>Stores a secret. Throws if neither the system's store nor the file can be written.</summary>
    public static void Set(string key, string secret)
    {
        lock (gate)
        {
            if (Ask("store", key, secret) is not null)
            {
                Remove(key);
                return;
            }
            var vault = SafeFile.Read(VaultFile, Open) ?? [];
            vault[key] = secret;
            Write(vault);
        }
    }

    public static void Delete(string key)
    {
        lock (gate)
        {
            Ask("clear", key);
            Remove(key);
        }
    }

    /// <summary>Runs a command of the system's store and returns its output; null if the store is missing or fails.</summary>
    private static string? Ask(string operation, string key, string? secret = null)
    {
        var program = StoreProgram ?? (Clock.IsHandDriven ? null : "secret-tool");
        if (program is null) return null;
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
            if (!process.WaitForExit(patience))
            {
                process.Kill();
                return null;
            }
            return process.ExitCode == 0 ? answer.Result : null;
        }
        catch (Exception error) when (error is System.ComponentModel.Win32Exception or IOException) { return null; }
    }

    private static void Remove(string key)
    {
        if (SafeFile.TryRead(VaultFile, Open) is not { } vault || !vault.Remove(key)) return;
        try { Write(vault); }
        catch (Exception error) when (SafeFile.IsOutOfReach(error))
        {
            // For example on a full disk. A user who has signed out must not be signed in again at the next start; all other secrets can be
            // fetched again.
            EngineLog.Warning($"The kept secrets are given up: {error.Message}");
            SafeFile.Delete(VaultFile);
        }
    }

    private static Dictionary<string, string> Open(byte[] sealedBytes)
    {
        const int nonce = 12, tag = 16;
        using var cipher = new AesGcm(File.ReadAllBytes(KeyFile), tag);
        var plain = new byte[sealedBytes.Length - nonce - tag];
        cipher.Decrypt(sealedBytes.AsSpan(0, nonce), sealedBytes.AsSpan(nonce + tag), sealedBytes.AsSpan(nonce, tag), plain);
        return JsonSerializer.Deserialize<Dictionary<string, string>>(plain)!;
    }

    private static void Write(Dictionary<string, string> vault)
    {
        var key = SafeFile.Read(KeyFile,
            static bytes => bytes.Length == KeyLength ? bytes : throw new InvalidDataException("It is no key."));
        if (key is null)
        {
            SafeFile.Write(KeyFile, key = RandomNumberGenerator.GetBytes(KeyLength));
            SafeFile.KeepCopy(KeyFile);
        }
        using var cipher = new AesGcm(key, 16);
        var plain = Encoding.UTF8.GetBytes(JsonSerializer.Serialize(vault));
        var nonce = RandomNumberGenerator.GetBytes(12);
        var (tag, body) = (new byte[16], new byte[plain.Length]);
        cipher.Encrypt(nonce, plain, body, tag);
        SafeFile.Write(VaultFile, [.. nonce, .. tag, .. body]);
        SafeFile.KeepCopy(VaultFile);
    }
}
