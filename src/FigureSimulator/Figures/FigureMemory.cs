using DeviceSdk.Figures;
using DeviceSdk.Messages;
using Engine.Storage;
using Newtonsoft.Json;

namespace FigureSimulator.Figures;

/// <summary>
/// What a figure keeps without batteries, and so when the program is closed: above all its name, which contains the sign
/// that the child chose.
/// </summary>
internal sealed record FigureMemory(string Name, OutfitValue Costume, int Volume, short FriendshipCode, bool IsCodeOfApp,
    string Firmware, FigureVersions Versions)
{
    public static void Attach(Figure figure)
    {
        var key = $"Toys/{figure.Id}";
        if (Read(SavedValues.Text(key)) is { } kept) kept.GiveBack(figure);
        var last = Of(figure);
        figure.Changed += () =>
        {
            var now = Of(figure);
            if (now == last) return;
            last = now;
            SavedValues.Set(key, JsonConvert.SerializeObject(now));
        };
    }

    private static FigureMemory Of(Figure figure) =>
        new(figure.Name, figure.Costume, figure.Volume, figure.FriendshipCode, figure.Friendship.IsCodeOfApp,
            figure.Firmware.RevisionString, figure.Versions);

    private static FigureMemory? Read(string text)
    {
        try { return JsonConvert.DeserializeObject<FigureMemory>(text); }
        catch (JsonException) { return null; }
    }

    private void GiveBack(Figure figure)
    {
        (figure.Name, figure.Costume, figure.Volume) = (Name, Costume, Volume);
        (figure.Firmware, figure.Versions) = (new ZEKORevision(Firmware), Versions);
        figure.Friendship.Restore(FriendshipCode, IsCodeOfApp);
    }
}
