using System.Globalization;
using System.IO.Compression;
using Engine.Storage;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.DeveloperTools.Export;

/// <summary>
/// The folder for the files of one export. The names of steps and parts are external data, so they are cleaned: nothing is
/// written outside of this folder.
/// </summary>
public sealed class ExportFolder(string root, ScreenshotControllerParameters parameters, string vxId)
{
    private static readonly DateTimeOffset noTime = new(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);

    /// <summary>The folder of the whole export.</summary>
    public string Session { get; } = Path.Combine(Path.GetFullPath(root), Clean(parameters.SessionId));

    public string GetFolder() => Path.Combine(Session, Clean(parameters.SKU), Clean(vxId));

    /// <param name="suffix">The part of the file name that tells what the picture shows.</param>
    public string GetFilePath(BiStep step, string suffix, string ending = ".png")
    {
        var id = Clean(step.Id ?? "");
        if (step is QbxfStep { MarkOfCopy: var mark } && !id.EndsWith(mark, StringComparison.Ordinal)) id += mark;
        if (parameters.UseStepIdNaming) return Make(GetFolder(), suffix == "Step" ? id : $"{id}_{suffix}", ending);
        var part = GetRootSubBuildParent(step);
        return Make(Path.Combine(GetFolder(), Clean(part?.Name is { Length: > 0 } name ? name : part?.RootSubBuildName ?? "")),
            string.Create(CultureInfo.InvariantCulture, $"{step.ChronologicalIndex:D4}_{id}_{suffix}"), ending);
    }

    /// <summary>Packs all files of the export into one archive. Equal files give an equal archive.</summary>
    public string Pack()
    {
        var packed = Path.Combine(Session, Clean(parameters.SKU) + ".zip");
        var beside = packed + ".new";
        using (var archive = new ZipArchive(File.Create(beside), ZipArchiveMode.Create))
            foreach (var file in Directory.EnumerateFiles(Path.Combine(Session, Clean(parameters.SKU)), "*", SearchOption.AllDirectories)
                .Order(StringComparer.Ordinal))
            {
                var entry = archive.CreateEntry(Path.GetRelativePath(Session, file).Replace('\\', '/'));
                entry.LastWriteTime = noTime;
                using var to = entry.Open();
                to.Write(File.ReadAllBytes(file));
            }
        File.Move(beside, packed, overwrite: true);
        return packed;
    }

    /// <summary>Returns the outermost sub-build around the step, below the model itself.</summary>
    public static SubBuildInfo? GetRootSubBuildParent(BiStep step)
    {
        var at = step.Parent;
        while (at?.Parent?.Parent is { IsRootSubBuild: false } above) at = above;
        return at;
    }

    /// <summary>Returns a valid file name that contains no path.</summary>
    private static string Clean(string name)
    {
        var clean = string.Concat(name.Select(static sign =>
            char.IsLetterOrDigit(sign) || sign is ' ' or '-' or '_' or '.' or '(' or ')' ? sign : '_')).Trim(' ', '.');
        return clean.Length == 0 ? "_" : clean.Length > 100 ? clean[..100] : clean;
    }

    private string Make(string folder, string name, string ending)
    {
        Directory.CreateDirectory(folder);
        return Folders.Inside(Session, Path.Combine(folder, name + ending))
            ?? throw new IOException($"{name} leads out of the export's folder.");
    }
}
