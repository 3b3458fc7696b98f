using DesignSystem.Tokens;
using Engine;
using Engine.Content;
using Engine.Pictures;

namespace DesignSystem.Resources;

/// <summary>The pictures and the font that the widgets share. Each picture is loaded on first use.</summary>
public sealed partial class TessaroResources
{
    private static TessaroResources? instance;
    private readonly Dictionary<string, SpriteData?> sprites = [];

    static TessaroResources() => StaticState.Cleared += Dispose;

    private TessaroResources() { }

    public static TessaroResources Instance => instance ??= new();

    public static Font DefaultFont => Font.Standard;

    /// <summary>Forgets all pictures; widgets that still show one keep it.</summary>
    public static void Dispose() => instance = null;

    public SpriteData? GetIcon(Types.Icon icon) => icon == Types.Icon.None ? null : Find($"DesignSystem/Icons/{icon}");
    public SpriteData? GetSpinner(Types.Spinner spinner) => spinner == Types.Spinner.Default ? Find("DesignSystem/Spinner") : null;
    public SpriteData? GetKnob(Types.Knob knob) => knob == Types.Knob.None ? null : Find($"DesignSystem/Knobs/{knob}");
    public SpriteData? GetSpeechBubblePointer() => Find("icons/bubble-tail");

    private SpriteData? Find(string name)
    {
        if (sprites.TryGetValue(name, out var known)) return known;
        return sprites[name] = Packaged.Load<Sprite>(name) is { } sprite ? new(sprite) : null;
    }
}
