using Engine.Pictures;
using ZXing;
using ZXing.QrCode;

namespace App.Field.Scanning;

/// <summary>Draws a code as it is printed on a box.</summary>
public static class QrPicture
{
    /// <param name="size">The minimum width and height in pixels, including the white border.</param>
    public static Texture Draw(string text, int size)
    {
        var code = new QRCodeWriter().encode(text, BarcodeFormat.QR_CODE, size, size);
        var picture = new Texture(code.Width, code.Height);
        picture.Edit(pixels =>
        {
            for (var y = 0; y < code.Height; y++)
                for (var x = 0; x < code.Width; x++)
                    pixels[(code.Height - 1 - y) * code.Width + x] = code[x, y] ? new(0, 0, 0) : new(255, 255, 255);
        });
        return picture;
    }
}
