using System.Security.Cryptography;
using System.Text;
using Analytics.Payloads;

namespace Analytics.Storage;

/// <summary>AES in CBC mode over UTF-8 texts; the cipher text stands alone, without a header.</summary>
public sealed class AesEncryption
{
    private readonly byte[] iv, key;

    private AesEncryption(byte[] iv, byte[] key) => (this.iv, this.key) = (iv, key);

    /// <summary>Both texts are base64.</summary>
    public static AesEncryption Create(string? iv, string? key)
    {
        Utils.CheckArgument(!string.IsNullOrEmpty(iv) && !string.IsNullOrEmpty(key),
            "AesEncryption: Error while creating. The values of 'iv' or 'key' must not be empty.");
        return new(Convert.FromBase64String(iv!), Convert.FromBase64String(key!));
    }

    public byte[] Encrypt(string? text)
    {
        if (text is null) return [];
        using var aes = Aes.Create();
        aes.Key = key;
        return aes.EncryptCbc(Encoding.UTF8.GetBytes(text), iv);
    }

    public string Decrypt(byte[]? bytes)
    {
        if (bytes is not { Length: > 0 }) return "";
        using var aes = Aes.Create();
        aes.Key = key;
        return Encoding.UTF8.GetString(aes.DecryptCbc(bytes, iv));
    }
}
