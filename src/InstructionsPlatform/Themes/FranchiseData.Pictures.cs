using Engine.Content;
using Engine.Pictures;
using ModelToolkit.Storage;

namespace InstructionsPlatform.Themes;

public sealed partial class FranchiseData
{
    private const string StepBackgrounds = "StepViewFranchiseBackgrounds/", StepPrefix = "gfx_steps_bg_";

    /// <summary>
    /// The background behind the model: the one downloaded with the theme, else the packaged one of its name, else the grey one.
    /// </summary>
    public Sprite? LoadBackgroundImage()
    {
        if (BackgroundTexture is { ImageUrl.Length: > 0 } hosted && LoadFetched(hosted.ImageUrl) is { } fetched)
        {
            (fetched.WrapX, fetched.WrapY) = hosted.WrapMode switch
            {
                "RepeatU" => (Wrap.Repeat, Wrap.Clamp),
                "RepeatV" => (Wrap.Clamp, Wrap.Repeat),
                "RepeatUV" => (Wrap.Repeat, Wrap.Repeat),
                "Clamp" => (Wrap.Clamp, Wrap.Clamp),
                _ => (fetched.WrapX, fetched.WrapY),
            };
            return new(fetched) { Pivot = default };
        }
        var name = BackgroundTextureName is { Length: > 0 } own ? own : StepPrefix + ThemeName;
        if (LoadFetched(name) is { } named) return new(named) { Pivot = default };
        return Packaged.Load<Sprite>(StepBackgrounds + name) ?? Packaged.Load<Sprite>(StepBackgrounds + StepPrefix + name)
            ?? Packaged.Load<Sprite>(StepBackgrounds + StepPrefix + "grey");
    }

    /// <summary>Returns null if the cache does not have the picture: it would answer with a placeholder.</summary>
    private static Texture? LoadFetched(string key) =>
        DataDiskCache.Instance.Exists(key) && DataDiskCache.Instance.LoadTexture(key) is { Name: not "image_load_error" } texture
            ? texture
            : null;
}
