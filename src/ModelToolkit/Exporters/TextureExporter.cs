using System.Collections;
using System.Diagnostics;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.ThreeD;
using Foundation.Logging;
using Foundation.Text;
using ModelToolkit.Assets;
using ModelToolkit.Materials;
using ModelToolkit.Settings;

namespace ModelToolkit.Exporters;

/// <summary>Writes the pictures in a model's materials to files.</summary>
public static class TextureExporter
{
    /// <summary>A folder that callers may offer.</summary>
    public const string FolderName = "ExportedTextures";

    public static string CleanName(Material material) => material.CleanName();

    /// <summary>A copy that can be read, whatever became of the texture's own pixels.</summary>
    public static Texture CopyTexture(AnyTexture texture)
    {
        using var target = new RenderTarget(texture.Width, texture.Height);
        Painter.OutOfTurn(() => Painter.Copy(texture, target));
        return target.ToTexture();
    }

    /// <summary>Writes the texture as PNG and disposes of it.</summary>
    public static void SaveTexture(Texture texture, string filePath)
    {
        using (texture) SafeFile.Write(filePath, texture.ToPng());
    }

    /// <summary>One view at each step. Knobs and tubes are left out, for many parts share them.</summary>
    public static IEnumerator ExportTextures(SceneObject sceneObject, string exportPath)
    {
        string[] properties =
        [
            MaterialFactory.UseRPConvention() ? Constants.SHADER_BASE_MAP : Constants.SHADER_MAIN_TEX, Constants.SHADER_PAINT_MAP,
            .. BrickGeometryAsset.IgnoreNormalMaps ? (string[])[] : [Constants.SHADER_BUMP_MAP],
        ];
        var exported = new HashSet<string>();
        foreach (var view in sceneObject.AllBelow<MeshView>(Inactive.Include))
        {
            foreach (var material in view.Materials.OfType<Material>())
            {
                var name = material.CleanName().ToMayaCompatibleName();
                if (name.IsCommonPartName()) continue;
                foreach (var property in properties)
                {
                    if (material.Texture(property) is not Texture { IsGone: false } texture || !exported.Add(name + property)) continue;
                    var began = Stopwatch.GetTimestamp();
                    var file = Path.Combine(exportPath, name + property + ".png");
                    SaveTexture(CopyTexture(texture), file);
                    ZEKOLogger.LogDebug(ModelSDKLogCategories.Utils,
                        $"Exporting texture {file} ({Stopwatch.GetElapsedTime(began).TotalSeconds:0.00}s)");
                }
            }
            yield return 0;
        }
    }
}
