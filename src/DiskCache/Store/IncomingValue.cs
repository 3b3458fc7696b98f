using System.Buffers;
using System.Security.Cryptography;
using Microsoft.Win32.SafeHandles;

namespace DiskCache.Store;

/// <summary>
/// A value on its way into the cache folder, written to a temporary file and hashed in one pass. What was not moved to
/// its place by the end is deleted.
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

    /// <summary>Where the next bytes are read to.</summary>
    public byte[] Block { get; } = ArrayPool<byte>.Shared.Rent(BlockSize);

    public ulong Size { get; private set; }

    public bool IsTooLarge => Size > capacity;

    /// <summary>Takes the first bytes of the block; false when no more are wanted.</summary>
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
