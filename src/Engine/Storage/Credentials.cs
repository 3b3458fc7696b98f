using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Engine.Time;

namespace Engine.Storage;

/// <summary>
/// Secrets by key: in the system's secret store, or, where there is none, in an encrypted file beside its key, both for
/// their owner only.
/// </summary>
public static class Credentials
{
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(10);
    private static readonly Encoding utf8 = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false);
    private static readonly Lock gate = new();

    private static string VaultFile => Path.Combine(Folders.User, "credentials");
    private static string KeyFile => Path.Combine(Folders.User, "credentials.key");

    /// <summary>The program that speaks to the system's store. A hand-driven run leaves nothing there.</summary>
    internal static string? StoreProgram { get; set; }

    static Credentials() => EngineRun.Cleared += static () => StoreProgram = null;

    public static string? Get(string key)
    {
        lock (gate) return Ask("lookup", key) ?? SafeFile.TryRead(VaultFile, Open)?.GetValueOrDefault(key);
    }

    /// <summary>Fails if the secret can be kept nowhere.</summary>
    public static void Set(string key, string secret)
    {
        lock (gate)
        {
            if (Ask("store", key, secret) is not null)
            {
                Remove(key); // an older copy in the file would come back one day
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

    /// <summary>The answer of the system's store, or none when it has none to give.</summary>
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
        if (SafeFile.TryRead(VaultFile, Open) is { } vault && vault.Remove(key)) Write(vault);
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
        if (!File.Exists(KeyFile)) SafeFile.Write(KeyFile, RandomNumberGenerator.GetBytes(32));
        using var cipher = new AesGcm(File.ReadAllBytes(KeyFile), 16);
        var plain = Encoding.UTF8.GetBytes(JsonSerializer.Serialize(vault));
        var nonce = RandomNumberGenerator.GetBytes(12);
        var (tag, body) = (new byte[16], new byte[plain.Length]);
        cipher.Encrypt(nonce, plain, body, tag);
        SafeFile.Write(VaultFile, [.. nonce, .. tag, .. body]);
    }
}
