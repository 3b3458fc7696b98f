using Engine.Content;
using Engine.Pictures;
using ModelToolkit.Assets;
using ModelToolkit.Storage;

namespace InstructionsPlatform.Themes;

// Each picture is the one downloaded with the theme, else the packaged one of its name.
public sealed partial class FranchiseData
{
    private const string StepFolder = "StepViewFranchiseBackgrounds/", StepPrefix = "gfx_steps_bg_";
    private const string ChoiceFolder = "CYPFranchiseBackgrounds/", ChoicePrefix = "gfx_background_";

    /// <summary>The background behind the model; the grey one if the theme has none.</summary>
    public Sprite? LoadBackgroundImage() => LoadWrapped(BackgroundTexture)
        ?? LoadNamed(BackgroundTextureName, StepFolder, StepPrefix) ?? Packaged.Load<Sprite>(StepFolder + StepPrefix + "grey");

    public Sprite? LoadProgressBarTexture() => LoadHosted(ProgressBarTexture) ?? LoadNamed(ProgressBarTextureName, StepFolder, "");
    public Sprite? LoadSliderHandleTexture() => LoadHosted(SliderHandleTexture) ?? LoadNamed(SliderHandleTextureName, StepFolder, "");

    /// <summary>The background behind the models that can be chosen.</summary>
    public Sprite? LoadCYPBackgroundImage() => LoadWrapped(CypBackgroundTexture)
        ?? LoadNamed(CypBackgroundImageName, ChoiceFolder, ChoicePrefix) ?? Packaged.Load<Sprite>(ChoiceFolder + ChoicePrefix + "default");

    public Sprite? LoadHoymBackgroundImage() => LoadWrapped(HoymBackgroundTexture) ?? LoadBackgroundImage();

    private static Sprite? LoadWrapped(HostedTexture? hosted)
    {
        if (LoadFetched(hosted?.ImageUrl) is not { } picture) return null;
        (picture.WrapX, picture.WrapY) = hosted!.WrapMode switch
        {
            "RepeatU" => (Wrap.Repeat, Wrap.Clamp),
            "RepeatV" => (Wrap.Clamp, Wrap.Repeat),
            "RepeatUV" => (Wrap.Repeat, Wrap.Repeat),
            "Clamp" => (Wrap.Clamp, Wrap.Clamp),
            _ => (picture.WrapX, picture.WrapY),
        };
        return Whole(picture);
    }

    private static Sprite? LoadHosted(HostedTexture? hosted) => Whole(LoadFetched(hosted?.ImageUrl));

    private Sprite? LoadNamed(string? name, string folder, string prefix)
    {
        if (string.IsNullOrEmpty(name)) name = prefix + ThemeName;
        return Whole(LoadFetched(name)) ?? Packaged.Load<Sprite>(folder + name) ?? Packaged.Load<Sprite>(folder + prefix + name);
    }

    private static Sprite? Whole(Texture? picture) => picture is null ? null : new(picture) { Pivot = default };

    /// <summary>Returns null if the cache does not have the picture: it would answer with a placeholder.</summary>
    private static Texture? LoadFetched(string? key) =>
        !string.IsNullOrEmpty(key)
            && new TextureAsset(new() { FullUrl = key }).GetTextureCheckCache() is { Name: not DataDiskCache.MissingPicture } picture
            ? picture
            : null;
}
