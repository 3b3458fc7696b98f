using System.Numerics;
using Engine.Injection;
using Engine.Pictures;
using Engine.Time;
using ZXing;
using ZXing.Common;

namespace App.Field.Scanning;

public interface IQrDecoder
{
    /// <summary>Raised on the main thread with the text of a code, for every picture that contains it.</summary>
    event Action<string>? OnDecoded;

    /// <summary>Searches a picture for a code. The picture is only requested if the decoder is free.</summary>
    void Decode(Func<Texture> getTextureCallback);
}

/// <summary>
/// Decodes codes on a background thread, one picture at a time. On a box that is held at a slant a code looks flattened, which the library
/// cannot read: after a picture without a code, the next one is stretched in its height, and the one after that in its width.
/// </summary>
public sealed class QrDecoder : IQrDecoder
{
    /// <summary>The minimum time between the starts of two decodings, in seconds.</summary>
    private const double DecodeInterval = 0.1;

    private static readonly Vector2[] stretches = [Vector2.One, new(1, 1.6f), new(1.6f, 1)];

    private readonly BarcodeReaderGeneric barcodeReader = new()
    {
        Options = new DecodingOptions { TryInverted = true, TryHarder = true, PossibleFormats = [BarcodeFormat.QR_CODE] },
    };

    private Pixel[] pixels = [];
    private double lastDecodeTime;
    private bool isDecoding;
    private int misses;

    public event Action<string>? OnDecoded;

    public void Decode(Func<Texture> getTextureCallback)
    {
        if (isDecoding || lastDecodeTime + DecodeInterval >= Clock.RealNow) return;
        var texture = getTextureCallback();
        lastDecodeTime = Clock.RealNow;
        if (pixels.Length != texture.Width * texture.Height) pixels = new Pixel[texture.Width * texture.Height];
        texture.Pixels().CopyTo(pixels);
        DecodeLater(texture.Width, texture.Height).Unawaited();
    }

    private async Task DecodeLater(int width, int height)
    {
        isDecoding = true;
        string? text;
        using (RealWork.Begin()) text = await Task.Run(() => Read(width, height));
        isDecoding = false;
        misses = text is null ? misses + 1 : 0;
        if (text is not null) OnDecoded?.Invoke(text);
    }

    private string? Read(int width, int height)
    {
        var stretch = stretches[misses % stretches.Length];
        barcodeReader.AutoRotate = stretch == Vector2.One; // takes four times as long, and finds hardly more in stretched pictures
        try { return barcodeReader.Decode(new Brightness(pixels, width, height, stretch))?.Text; }
        catch (Exception) { return null; } // an exception in the library means that there is no code
    }

    private sealed class Brightness : BaseLuminanceSource
    {
        public Brightness(Pixel[] pixels, int width, int height, Vector2 stretch)
            : base((int)(width * stretch.X), (int)(height * stretch.Y))
        {
            // The library expects the rows from top to bottom.
            for (var y = 0; y < Height; y++)
            {
                var row = pixels.AsSpan((height - 1 - (int)(y / stretch.Y)) * width, width);
                for (var x = 0; x < Width; x++)
                {
                    var pixel = row[(int)(x / stretch.X)];
                    luminances[y * Width + x] = (byte)((pixel.R + 2 * pixel.G + pixel.B) / 4);
                }
            }
        }

        private Brightness(byte[] luminances, int width, int height) : base(luminances, width, height) { }

        protected override LuminanceSource CreateLuminanceSource(byte[] newLuminances, int width, int height) =>
            new Brightness(newLuminances, width, height);
    }
}

internal sealed class QrDecoderInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<QrDecoder>().ToInterfaces().AtOnce();
        Bind<TextureCutter>().AtOnce();
    }
}
