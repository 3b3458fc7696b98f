#:project ../src/InstructionsPlatform/InstructionsPlatform.csproj
#:property PublishAot=false
// Writes pictures and data of all steps of a set, the same at each run:
// dotnet run tools/export-set.cs 81501 FOLDER [renderarrows includeeop includebags exportstepjsondata usestepidnaming
// clearstepbackground archive vxid=81501M names=BRICKS.csv] In place of the set's number, a file with parameters can be given, which is
// used once. The table of names has a header line, the bricks' numbers in its first column and their names in its third.

using System.Runtime.CompilerServices;
using Engine;
using Engine.Devices;
using Engine.Machine;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.DeveloperTools.Export;

if (args is not [var what, var folder, .. var words])
{
    Console.Error.WriteLine("Which set, and where to?");
    return 2;
}
var parameters = what.EndsWith(".json", StringComparison.Ordinal)
    ? ScreenshotControllerParameters.Load(what)
    : new() { SKU = what, ExportStepJsonData = true };
if (parameters is not { SKU.Length: > 0, Processed: false })
{
    Console.Error.WriteLine("There is nothing to export, or it has been exported already.");
    return 1;
}
parameters.LoadAdditionalParameters(string.Join(' ', words));
parameters.SessionId = parameters.SKU;
Folders.Packaged = Path.GetFullPath(Path.Combine(Path.GetDirectoryName(SourceFile())!, "..", "content"));
using var run = EngineRun.StartByHand();
Window.Open("Export", offscreen: true);
Device.Choose(DeviceModel.Tablet, 1);

var names = words.FirstOrDefault(static word => word.StartsWith("names=", StringComparison.Ordinal))?["names=".Length..];
var export = SetExport.Run(parameters, folder, names: names is null ? null : new(names));
HandClock.AdvanceUntil(() => export.IsCompleted, atMost: 3600);
if (!export.IsCompletedSuccessfully)
{
    Console.Error.WriteLine(export.Exception?.InnerException?.Message ?? "It takes too long.");
    return 1;
}
if (what != parameters.SKU) (parameters with { Processed = true }).Save(what);
Console.WriteLine(export.Result);
return 0;

static string SourceFile([CallerFilePath] string path = "") => path;
