using System.Globalization;
using Engine.Storage;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Explosions;
using Newtonsoft.Json;

namespace InstructionsPlatform.Testing.Export;

/// <summary>What is exported of a set, and how its files are called. It can be kept in a file, which counts once.</summary>
public sealed record ScreenshotControllerParameters
{
    public string SKU { get; set; } = "";

    /// <summary>Only this sub-model; all, where it is empty.</summary>
    public string Vxid { get; set; } = "";

    /// <summary>Packs everything into one file at the end.</summary>
    public bool Archive { get; set; }
    public bool ProcessAI { get; set; }

    /// <summary>Also the list of parts, on the whole screen.</summary>
    public bool IncludeEop { get; set; }
    public bool ExportStepJsonData { get; set; }
    public bool IncludeBags { get; set; }
    public bool HideNextButton { get; set; }
    public ExplosionMask? OverrideExplosionMask { get; set; }

    /// <summary>Such a file does not run again.</summary>
    public bool Processed { get; set; }
    public bool RenderArrows { get; set; }
    public bool ClearStepBackground { get; set; }

    /// <summary>Files are called after the step's identifier only, and lie side by side.</summary>
    public bool UseStepIdNaming { get; set; }

    /// <summary>The folder of one export; by its time, if nobody has named it.</summary>
    [JsonIgnore]
    public string SessionId
    {
        get => field == "" ? field = string.Create(CultureInfo.InvariantCulture, $"{SKU}_{Clock.LocalNow:yyyy'-'MM'-'dd'T'HH'-'mm'-'ss}") : field;
        set;
    } = "";

    /// <summary>None if there is no such file.</summary>
    public static ScreenshotControllerParameters? Load(string path)
    {
        if (File.Exists(path)) return JsonConvert.DeserializeObject<ScreenshotControllerParameters>(File.ReadAllText(path));
        ZEKOLogger.LogError(ZORVPlatformLogCategories.Generic, $"File at {path} does not exist");
        return null;
    }

    public void Save(string path) => SafeFile.Write(path, JsonConvert.SerializeObject(this, Formatting.Indented));

    /// <summary>Words of a command line, in any letter case. Others are passed by.</summary>
    public void LoadAdditionalParameters(string? words)
    {
        foreach (var word in (words ?? "").ToLowerInvariant().Split(' ', StringSplitOptions.RemoveEmptyEntries))
            switch (word)
            {
                case "clearstepbackground": ClearStepBackground = true; break;
                case "hidenextbutton": HideNextButton = true; break;
                case "usestepidnaming": UseStepIdNaming = true; break;
                case "exportstepjsondata": ExportStepJsonData = true; break;
                case "processai": ProcessAI = true; break;
                case "renderarrows": RenderArrows = true; break;
                case "archive": Archive = true; break;
                case "includebags": IncludeBags = true; break;
                case "includeeop": IncludeEop = true; break;
                case "exportforaudio":
                    (IncludeEop, ExportStepJsonData, UseStepIdNaming, Archive, ClearStepBackground) = (true, true, true, true, false);
                    break;
                case ['v', 'x', 'i', 'd', '=', _, ..]: Vxid = word[5..]; break;
            }
    }
}
