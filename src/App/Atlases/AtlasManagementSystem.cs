using System.Collections;
using App.Sets;
using Engine.Content;
using Engine.Devices;
using Engine.Injection;
using Engine.Pictures;
using Engine.Storage;
using Engine.Time;
using Foundation.Logging;

namespace App.Atlases;

public enum BiomeFieldType { Background = 1, Foreground = 2 }

/// <summary>
/// Provides the pictures of the app's screens by name. The pictures of the user interface are read on a background thread
/// while the program starts, all others when a screen requests them; <see cref="AtlasRelease"/> releases them. A callback is
/// called immediately if the picture is already loaded, otherwise in a later frame, and always gets a picture: a missing one
/// is replaced by a placeholder.
/// </summary>
public sealed class AtlasManagementSystem : IInitialize, IDisposable
{
    private const string Training = "Training", Recap = "recap", Figures = "Figures", Collectables = "Collectables",
        BellyScreens = "BellyScreens", GameModes = "GameModes";
    private const string BellyPrefix = "Belly_", Missing = "pictures/missing";

    private readonly IMoskLogger logger = new MoskLogger<AtlasManagementSystem>();
    private readonly Dictionary<string, AtlasBase> atlases = [];
    private Atlas? uiAtlas;
    private Sprite missingSprite = null!;

    /// <summary>The quality at which the device shows pictures.</summary>
    public AtlasQuality CurrentQuality { get; private set; }

    public void Initialize()
    {
        CurrentQuality = AtlasUtility.GetAtlasQuality(Device.Pixels, Device.MemoryMegabytes);
        logger.Verbose($"Atlas Quality = {CurrentQuality}");
        missingSprite = Packaged.Load<Sprite>(Missing)!;
        uiAtlas = Atlas.LoadLater(Path.Combine(Folders.Packaged, "atlases", "ui"));
    }

    public void Dispose() => uiAtlas?.Release();

    public bool IsReady() => uiAtlas is { IsLoaded: true };

    /// <summary>The progress of loading the user interface's pictures, from 0 to 1.</summary>
    public float Progress() => uiAtlas?.Progress ?? 0;

    /// <summary>Calls <paramref name="callback"/> once, immediately if the pictures are loaded.</summary>
    public void GetSpriteFromUIAtlas(string spriteName, Action<Sprite> callback)
    {
        logger.Verbose($"Trying to get sprite {spriteName}");
        if (IsReady()) Answer();
        else Routine.Start(AnswerLater());

        IEnumerator AnswerLater()
        {
            yield return Wait.Until(IsReady);
            Answer();
        }

        void Answer()
        {
            if (uiAtlas![spriteName] is { } sprite) callback(sprite);
            else
            {
                logger.Error($"There is no sprite {spriteName}.");
                callback(missingSprite);
            }
        }
    }

    /// <summary>Provides the picture of an exercise.</summary>
    public void GetTrainingSprite(string spriteName, Action<Sprite> callback) => Answer(Training, spriteName, callback);
    public void GetRecapSprite(string spriteName, Action<Sprite> callback) => Answer(Recap, spriteName, callback);

    // Sets are named by their content identifier.

    public void GetFieldSprite(string spriteName, bool isStarterCourse, int wave, Action<Sprite> callback) =>
        Answer(WaveAtlas("Field", isStarterCourse, wave), spriteName + "_Model", callback);

    public void GetBoxSprite(string spriteName, bool isStarterCourse, int wave, Action<Sprite> callback) =>
        Answer(BoxAtlas(isStarterCourse, wave), spriteName + "_Box", callback);

    public void GetShadowSprite(string spriteName, bool isStarterCourse, int wave, Action<Sprite> callback) =>
        Answer(BoxAtlas(isStarterCourse, wave), ShadowOf(spriteName), callback);

    public void GetBiomeSprite(BiomeFieldType biomeFieldType, BiomeType biomeType, Action<Sprite> callback) =>
        Answer($"Biomes/{biomeType}", $"{biomeFieldType}-{biomeType}", callback);

    public void GetCollectableSprite(string spriteName, string baseSkuIdentifier, Action<Sprite> callback) =>
        Answer($"{Collectables}/{baseSkuIdentifier}", spriteName + "_Model", callback);

    /// <summary>The name includes the folder because some costumes have the same name as a figure.</summary>
    public void GetFigureSprite(string spriteName, Action<Sprite> callback) => Answer(Figures, "figures/" + spriteName, callback);

    /// <summary>
    /// Returns the picture for the figure's display, such as "Pelto_Downloading": the figure's own one, else the one for all
    /// figures, else the default.
    /// </summary>
    public Sprite? GetBellyScreenSprite(string spriteName)
    {
        logger.Verbose($"BellyScreen sprite {spriteName} requested.");
        const string standard = BellyPrefix + "Default";
        if (!spriteName.StartsWith(BellyPrefix, StringComparison.Ordinal)) spriteName = BellyPrefix + spriteName;
        var forAll = BellyPrefix + spriteName[(spriteName.IndexOf('_', BellyPrefix.Length) + 1)..];
        if (Packaged.Named(spriteName).Count == 0 && Packaged.Named(forAll).Count > 0) spriteName = forAll;
        if (Get(BellyScreens).ExtractSprite(spriteName) is { } sprite) return sprite;
        logger.Warning("Using default sprite " + standard);
        return Get(BellyScreens).ExtractSprite(standard);
    }

    public Sprite GetGameModeThumbnail(string address) => Get(GameModes).ExtractSprite(address) ?? missingSprite;

    public void ReleaseTrainingAtlas() => Release(Training);
    public void ReleaseRecapAtlas() => Release(Recap);
    public void ReleaseFigureAtlas() => Release(Figures);
    public void ReleaseBellyAtlas() => Release(BellyScreens);
    public void ReleaseCollectablesAtlas() => Release(Collectables);
    public void ReleaseGameModeThumbnail() => Release(GameModes);
    public void ReleaseAllFieldAtlases() => Release("Field");
    public void ReleaseAllBiomeAtlases() => Release("Biomes");

    /// <param name="kept">Sets whose waves are not released.</param>
    public void ReleaseAllBoxAtlases(IEnumerable<MoskContentData>? kept = null) =>
        Release("Box", kept?.Select(content => BoxAtlas(content.IsStarterCourse, content.WaveNumber)).ToHashSet());

    /// <summary>Returns the picture of that name at once; a missing one is replaced by the placeholder.</summary>
    internal static Sprite PictureOf(string spriteName) => Packaged.Load<Sprite>(spriteName) ?? Packaged.Load<Sprite>(Missing)!;

    /// <summary>Returns the name of the shadow of the set's own box, or of the one that fits every box.</summary>
    internal static string ShadowOf(string contentIdentifier) =>
        contentIdentifier + "_Shadow" is var own && Packaged.Named(own).Count > 0 ? own : "Box_Shadow";

    private static string BoxAtlas(bool isStarterCourse, int wave) => WaveAtlas("Boxes", isStarterCourse, wave);
    private static string WaveAtlas(string kind, bool isStarterCourse, int wave) =>
        isStarterCourse ? $"{kind}StarterCourses" : $"{kind}Wave_{wave}";

    private AtlasBase Get(string id)
    {
        if (!atlases.TryGetValue(id, out var atlas)) atlases[id] = atlas = new(id);
        return atlas;
    }

    private void Answer(string id, string spriteName, Action<Sprite> callback) => AnswerLater(id, spriteName, callback).Unawaited();

    private async Task AnswerLater(string id, string spriteName, Action<Sprite> callback) =>
        callback(await Get(id).ExtractSpriteLater(spriteName) ?? missingSprite);

    private void Release(string beginning, HashSet<string>? kept = null)
    {
        foreach (var id in atlases.Keys.Where(id =>
            id.StartsWith(beginning, StringComparison.Ordinal) && kept?.Contains(id) != true).ToArray())
        {
            logger.Verbose($"Releasing: {id}");
            atlases.Remove(id);
        }
    }
}

internal sealed class AtlasManagementSystemInstaller : Installer
{
    public override bool IsNeededAtStart => true;

    public override void InstallBindings() => Bind<AtlasManagementSystem>().ToSelfAndInterfaces().AtOnce();
}
