using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine.Pictures;

/// <summary>A pixel as it is stored, with colours that are not multiplied by the opacity.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct Pixel(byte R, byte G, byte B, byte A = 255)
{
    public static Pixel From(Color color) => new(Byte(color.R), Byte(color.G), Byte(color.B), Byte(color.A));
    public Color ToColor() => new(R / 255f, G / 255f, B / 255f, A / 255f);

    private static byte Byte(float part) => (byte)MathF.Round(Math.Clamp(part, 0, 1) * 255);
}

/// <summary>A picture in memory. Rows count from the bottom, as in world coordinates.</summary>
public sealed class Texture : AnyTexture
{
    /// <summary>The limits for files: large enough for any photo, too small to exhaust the memory.</summary>
    public const int LongestSide = 8192, LargestFile = 64 << 20;

    /// <summary>Pictures that others have sent may be larger, and many may come at once. This is sharp enough to fill most screens.</summary>
    private const int LongestShown = 2560;
    private static readonly SemaphoreSlim shrinking = new(1);

    private Pixel[]? pixels;
    private List<Pixel[]>? smaller;
    private int width, height;
    private SKImage? image;
    private GpuThing? onCard;
    private (int, int) gpuSize;
    private bool gpuIsStale = true;

    public Texture(int width, int height, bool hasLevels = false)
    {
        if (!Fits(width, height)) throw new ArgumentOutOfRangeException(nameof(width), $"{width} × {height} pixels are no picture.");
        (this.width, this.height, HasLevels) = (width, height, hasLevels);
        pixels = new Pixel[width * height];
    }

    public override int Width => width;
    public override int Height => height;

    /// <summary>Whether the texture has mipmaps, for objects that are far away.</summary>
    public bool HasLevels { get; }
    public int LevelCount => HasLevels ? BitOperations.Log2((uint)Math.Max(width, height)) + 1 : 1;

    /// <summary>Whether the pixels are still in memory; false after <see cref="Forget"/>.</summary>
    public bool IsReadable => pixels is not null;

    /// <summary>Reads a PNG or JPEG file; null if it is neither.</summary>
    public static Texture? FromFile(ReadOnlySpan<byte> file, bool hasLevels = false)
    {
        var texture = new Texture(1, 1, hasLevels);
        return texture.Load(file) ? texture : null;
    }

    /// <summary>
    /// Reads a file as above, off the main thread, and prepares the texture for drawing. Of a very large picture it is a smaller copy.
    /// </summary>
    public static async Task<Texture?> FromFileLater(byte[] file)
    {
        using (RealWork.Begin())
            return await Task.Run(async () =>
            {
                var full = SKBitmap.DecodeBounds(file);
                var isLarge = Math.Max(full.Width, full.Height) > LongestShown;
                var texture = isLarge && Fits(full.Width, full.Height) && file.Length <= LargestFile ? await Shrink(file) : FromFile(file);
                _ = texture?.Image;
                return texture;
            });
    }

    /// <summary>
    /// Replaces size and pixels by those of a PNG or JPEG file. Returns false and changes nothing if the file cannot be read.
    /// </summary>
    public bool Load(ReadOnlySpan<byte> file)
    {
        if (file.Length is 0 or > LargestFile) return false;
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        if (codec is null || !Fits(codec.Info.Width, codec.Info.Height)) return false;
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        var read = new Pixel[info.Width * info.Height];
        unsafe
        {
            fixed (Pixel* start = read)
                if (codec.GetPixels(info, (nint)start) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput)) return false;
        }
        TurnOver(read, info.Width);
        (width, height, pixels) = (info.Width, info.Height, read);
        Changed();
        return true;
    }

    /// <summary>Replaces the pixels by those of a surface of the same size.</summary>
    internal unsafe void Take(SKSurface surface)
    {
        var all = Readable();
        fixed (Pixel* start = all)
            surface.ReadPixels(new(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul), (nint)start, width * sizeof(Pixel), 0, 0);
        TurnOver(all, width);
        Changed();
    }

    public byte[] ToPng()
    {
        using var drawn = MakeImage(SKAlphaType.Unpremul);
        using var data = drawn.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    /// <summary>Returns the pixels of a mipmap level, row by row from the bottom.</summary>
    public ReadOnlySpan<Pixel> Pixels(int level = 0) => level == 0 ? Readable() : Smaller(level);

    public void SetPixels(ReadOnlySpan<Pixel> all)
    {
        if (all.Length != width * height) throw new ArgumentException($"{all.Length} pixels do not fill {width} × {height}.");
        all.CopyTo(Readable());
        Changed();
    }

    /// <summary>Replaces size and pixels.</summary>
    public void SetPixels(int newWidth, int newHeight, ReadOnlySpan<Pixel> all)
    {
        if (!Fits(newWidth, newHeight))
            throw new ArgumentOutOfRangeException(nameof(newWidth), $"{newWidth} × {newHeight} pixels are no picture.");
        if ((newWidth, newHeight) != (width, height)) (width, height, pixels) = (newWidth, newHeight, new Pixel[newWidth * newHeight]);
        SetPixels(all);
    }

    /// <summary>Takes over an array with all pixels, without copying it, and returns the one that it replaces.</summary>
    internal Pixel[] Exchange(Pixel[] all)
    {
        if (all.Length != width * height) throw new ArgumentException($"{all.Length} pixels do not fill {width} × {height}.");
        var before = Readable();
        pixels = all;
        Changed();
        return before;
    }

    /// <summary>Changes the pixels in place.</summary>
    public void Edit(Action<Pixel[]> change)
    {
        change(Readable());
        Changed();
    }

    public Color this[int x, int y]
    {
        get => Readable()[Index(x, y)].ToColor();
        set
        {
            Readable()[Index(x, y)] = Pixel.From(value);
            Changed();
        }
    }

    /// <summary>Returns the colour at a point from 0 to 1 along each side, interpolated from the four pixels around it.</summary>
    public Color Sample(float u, float v)
    {
        var all = Readable();
        var (x, y) = (u * width - 0.5f, v * height - 0.5f);
        var (left, low) = (MathF.Floor(x), MathF.Floor(y));
        var lower = Vector4.Lerp(At(0, 0), At(1, 0), x - left);
        var upper = Vector4.Lerp(At(0, 1), At(1, 1), x - left);
        return Color.From(Vector4.Lerp(lower, upper, y - low));

        Vector4 At(int right, int up) =>
            all[Inside((int)low + up, height, WrapY) * width + Inside((int)left + right, width, WrapX)].ToColor().AsVector;
    }

    /// <summary>Uploads the texture before it is first shown, so that this frame is not late.</summary>
    internal Task Bring() => Image is { } ready ? Gpu.Bring(ready) : Task.CompletedTask;

    /// <summary>Releases the pixels in memory once they are on the graphics card.</summary>
    public void Forget()
    {
        if (!Gpu.IsThere || pixels is null) return;
        _ = GpuName;
        _ = Image;
        (pixels, smaller) = (null, null);
    }

    internal override SKImage? Image => IsGone ? null : image ??= MakeImage(SKAlphaType.Premul);

    internal override unsafe uint GpuName
    {
        get
        {
            if (IsGone) return 0;
            if (onCard is { IsThere: true } && !gpuIsStale) return onCard.Name;
            var gl = Gpu.Gl;
            if (onCard is not { IsThere: true } || gpuSize != (width, height))
            {
                onCard?.Dispose();
                gpuSize = (width, height);
                onCard = Gpu.Keep(GpuKind.Texture, gl.CreateTexture(TextureTarget.Texture2D));
                gl.TextureStorage2D(onCard.Name, (uint)LevelCount, SizedInternalFormat.Rgba8, (uint)width, (uint)height);
            }
            fixed (Pixel* start = Readable())
                gl.TextureSubImage2D(onCard.Name, 0, 0, 0, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, start);
            if (HasLevels) gl.GenerateTextureMipmap(onCard.Name);
            gpuIsStale = false;
            return onCard.Name;
        }
    }

    private protected override void Release()
    {
        image?.Dispose();
        onCard?.Dispose();
        image = null;
        onCard = null;
        pixels = null;
        smaller = null;
        Redraw.Ask();
    }

    private static bool Fits(int width, int height) => width is > 0 and <= LongestSide && height is > 0 and <= LongestSide;

    /// <summary>Reads one large picture after the other, as each takes up to 256 MB meanwhile.</summary>
    private static async Task<Texture?> Shrink(byte[] file)
    {
        await shrinking.WaitAsync();
        try
        {
            using var full = SKBitmap.Decode(file);
            if (full is null) return null;
            full.SetImmutable(); // or the image would be a copy
            using var image = SKImage.FromBitmap(full);
            var scale = (float)LongestShown / Math.Max(full.Width, full.Height);
            var texture = new Texture(Math.Max((int)(full.Width * scale), 1), Math.Max((int)(full.Height * scale), 1));
            using var surface = SKSurface.Create(new SKImageInfo(texture.width, texture.height));
            surface.Canvas.DrawImage(image, new SKRect(0, 0, texture.width, texture.height), texture.Sampling);
            texture.Take(surface);
            return texture;
        }
        finally { shrinking.Release(); }
    }

    private static int Inside(int at, int count, Wrap wrap) =>
        wrap == Wrap.Clamp ? Math.Clamp(at, 0, count - 1) : (at % count + count) % count;

    private static void TurnOver(Pixel[] pixels, int width)
    {
        var kept = new Pixel[width];
        for (int low = 0, high = pixels.Length - width; low < high; low += width, high -= width)
        {
            pixels.AsSpan(low, width).CopyTo(kept);
            pixels.AsSpan(high, width).CopyTo(pixels.AsSpan(low));
            kept.CopyTo(pixels.AsSpan(high));
        }
    }

    private Pixel[] Readable() =>
        pixels ?? throw new InvalidOperationException(IsGone ? $"{this} is gone." : $"{this} keeps no pixels to read.");

    private int Index(int x, int y)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)x, (uint)width);
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)y, (uint)height);
        return y * width + x;
    }

    private void Changed()
    {
        image?.Dispose();
        (image, smaller, gpuIsStale) = (null, null, true);
        Redraw.Ask();
    }

    private Pixel[] Smaller(int level)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(level, LevelCount);
        smaller ??= [];
        while (smaller.Count < level)
        {
            var from = smaller.Count == 0 ? Readable() : smaller[^1];
            var (wide, high) = (Math.Max(width >> smaller.Count, 1), Math.Max(height >> smaller.Count, 1));
            smaller.Add(Halve(from, wide, high));
        }
        return smaller[level - 1];
    }

    private static Pixel[] Halve(Pixel[] from, int width, int height)
    {
        var (wide, high) = (Math.Max(width / 2, 1), Math.Max(height / 2, 1));
        var half = new Pixel[wide * high];
        for (var y = 0; y < high; y++)
            for (var x = 0; x < wide; x++)
            {
                var (left, low) = (x * 2, y * 2);
                var (right, up) = (Math.Min(left + 1, width - 1), Math.Min(low + 1, height - 1));
                var a = from[low * width + left];
                var b = from[low * width + right];
                var c = from[up * width + left];
                var d = from[up * width + right];
                half[y * wide + x] = new(Mean(a.R, b.R, c.R, d.R), Mean(a.G, b.G, c.G, d.G), Mean(a.B, b.B, c.B, d.B),
                    Mean(a.A, b.A, c.A, d.A));
            }
        return half;

        static byte Mean(int a, int b, int c, int d) => (byte)((a + b + c + d + 2) / 4);
    }

    /// <summary>
    /// Makes an image for Skia, with rows from the top. With premultiplied colours it can be scaled without darkening transparent edges.
    /// </summary>
    private unsafe SKImage MakeImage(SKAlphaType kind)
    {
        // A video calls this for every frame, so the picture is not copied once more.
        using var data = SKData.Create(width * height * sizeof(Pixel));
        var turned = new Span<Pixel>((void*)data.Data, width * height);
        for (var y = 0; y < height; y++) Readable().AsSpan(y * width, width).CopyTo(turned[((height - 1 - y) * width)..]);
        if (kind == SKAlphaType.Premul)
            foreach (ref var pixel in turned)
                if (pixel.A != 255) pixel = new(Times(pixel.R, pixel.A), Times(pixel.G, pixel.A), Times(pixel.B, pixel.A), pixel.A);
        return SKImage.FromPixels(new SKImageInfo(width, height, SKColorType.Rgba8888, kind), data);

        static byte Times(int part, int opacity) => (byte)((part * opacity + 127) / 255);
    }
}
