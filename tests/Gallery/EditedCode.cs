using System.Reflection.Metadata;
using Engine;
using Engine.Time;
using Gallery;

[assembly: MetadataUpdateHandler(typeof(EditedCode))]

namespace Gallery;

/// <summary>Builds the shown page anew after each edit, if "dotnet watch" runs the gallery.</summary>
internal static class EditedCode
{
    static EditedCode() => StaticState.Cleared += static () => ShowAgain = null;

    internal static Action? ShowAgain { get; set; }

    internal static void UpdateApplication(Type[]? changed)
    {
        if (ShowAgain is { } show) Loop.Post(show);
    }
}
