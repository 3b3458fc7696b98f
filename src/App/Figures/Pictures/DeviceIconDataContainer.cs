using App.Utility;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.Figures.Pictures;

public readonly record struct KeyIconPair(string Key, Sprite? Icon);

public readonly record struct KeyColorPair(string Key, Color Color);

/// <summary>
/// The symbols and colours that a child can choose for a figure's sign, each with the letter that stands for it in the figure's name.
/// </summary>
[Template]
public sealed class DeviceIconDataContainer(IReadOnlyList<KeyIconPair> keyIconPairs, IReadOnlyList<KeyColorPair> keyColorPairs)
{
    public IReadOnlyList<KeyIconPair> KeyIconPairs => keyIconPairs;
    public IReadOnlyList<KeyColorPair> KeyColorPairs => keyColorPairs;

    public KeyIconPair GetKeyIconPair(string key) => keyIconPairs.FirstOrDefault(pair => pair.Key == key);
    public KeyColorPair GetKeyColorPair(string key) => keyColorPairs.FirstOrDefault(pair => pair.Key == key);

    private static DeviceIconDataContainer Make() => new(
        [
            Icon("a", "drop"), Icon("b", "leaf"), Icon("c", "clover"), Icon("d", "moon"), Icon("e", "bolt"),
            Icon("f", "heart"), Icon("g", "star"), Icon("h", "sun"), Icon("i", "fish"), Icon("j", "crown"),
        ],
        [
            new("b", ColorLibrary.Blue), new("g", ColorLibrary.Green), new("r", ColorLibrary.Red), new("p", ColorLibrary.Purple),
            new("y", ColorLibrary.Yellow), new("o", ColorLibrary.Orange), new("t", ColorLibrary.TovanBlue),
        ]);

    private static KeyIconPair Icon(string key, string picture) => new(key, Packaged.Load<Sprite>("signs/" + picture));
}
