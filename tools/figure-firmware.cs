#:project ../src/FigureSimulator/FigureSimulator.csproj
// Writes the firmware that comes with the app for simulated figures: dotnet run tools/figure-firmware.cs

using System.Runtime.CompilerServices;
using DeviceSdk.Messages;
using FigureSimulator.Figures;

const int Size = 96_000;

var folder = Path.Combine(Path.GetDirectoryName(SourceFile())!, "..", "content", "firmware");
Directory.CreateDirectory(folder);
foreach (var version in (ZEKORevision[])[new(5, 1, 0, 0), new(5, 1, 7, 0)])
    File.WriteAllBytes(Path.Combine(folder,
        $"figures-{version.MajorVersion}-{version.MinorVersion}-{version.BugFixVersion}-{version.BuildNumber}.bin"),
        FigureFirmware.Image(version, Size));

static string SourceFile([CallerFilePath] string path = "") => path;
