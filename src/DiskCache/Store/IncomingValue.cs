using System.Buffers;
using System.Security.Cryptography;
using Microsoft.Win32.SafeHandles;

namespace DiskCache.Store;

/// <summary>
/// A new value that is written to a temporary file in the cache folder and hashed in the same pass. The file is deleted on disposal, unless
/// <see cref="MoveTo"/> has moved it to its final place.
/// </summary>
internal sealed class IncomingValue : IDisposable
{
    private const int BlockSize = 64 * 1024;

    private readonly string temporaryPath;
    private readonly ulong capacity;
    private readonly SafeFileHandle file;
    private readonly IncrementalHash digest = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
    private bool moved;

    public IncomingValue(string folder, ulong capacity)
    {
        this.capacity = capacity;
        temporaryPath = Path.Combine(folder, Guid.NewGuid().ToString("D"));
        file = File.OpenHandle(temporaryPath, FileMode.CreateNew, FileAccess.Write, FileShare.None);
    }

    /// <summary>The buffer for the next bytes of the value.</summary>
    public byte[] Block { get; } = ArrayPool<byte>.Shared.Rent(BlockSize);

    public ulong Size { get; private set; }

    public bool IsTooLarge => Size > capacity;

    /// <summary>
    /// Appends the first <paramref name="count"/> bytes of <see cref="Block"/>; false at the end of the value or when it is too large.
    /// </summary>
    public bool Take(int count)
    {
        if (count == 0) return false;
        var bytes = Block.AsSpan(0, count);
        digest.AppendData(bytes);
        RandomAccess.Write(file, bytes, (long)Size);
        Size += (ulong)count;
        return !IsTooLarge;
    }

    public string GetHash()
    {
        Span<byte> hash = stackalloc byte[SHA256.HashSizeInBytes];
        digest.GetHashAndReset(hash);
        return Convert.ToHexString(hash);
    }

    public void MoveTo(string path)
    {
        file.Dispose();
        File.Move(temporaryPath, path, overwrite: true);
        moved = true;
    }

    public void Dispose()
    {
        file.Dispose();
        digest.Dispose();
        ArrayPool<byte>.Shared.Return(Block);
        if (!moved) File.Delete(temporaryPath);
    }
}
