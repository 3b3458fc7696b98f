using Engine;
using Engine.Pictures;
using Engine.Storage;
using Engine.ThreeD;

namespace InstructionsPlatform.Utilities;

public static class TextureExtensions
{
    /// <summary>Writes the picture as PNG and logs the path. Folders that are missing are created.</summary>
    public static void SaveAsPNG(this Texture pixelTexture, string filePath)
    {
        SafeFile.Write(filePath, pixelTexture.ToPng());
        EngineLog.Info("Saved RenderTexture to: " + filePath);
    }

    /// <inheritdoc cref="SaveAsPNG(Texture, string)"/>
    public static void SaveAsPNG(this RenderTarget renderTexture, string filePath)
    {
        using var pixels = renderTexture.ToTexture();
        pixels.SaveAsPNG(filePath);
    }
}
