using System.Globalization;
using Engine.Storage;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Bricks;
using Newtonsoft.Json;

namespace InstructionsPlatform.DeveloperTools.Export;

/// <summary>The contents and the file names of an export. The parameters can be read from a file, which is used only once.</summary>
public sealed record ScreenshotControllerParameters
{
    public string SKU { get; set; } = "";

    /// <summary>The sub-model to export; all of them if it is empty.</summary>
    public string Vxid { get; set; } = "";

    /// <summary>Whether all files are packed into one archive at the end.</summary>
    public bool Archive { get; set; }
    public bool ProcessAI { get; set; }

    /// <summary>Whether pictures of the full-screen list of parts are included.</summary>
    public bool IncludeEop { get; set; }
    public bool ExportStepJsonData { get; set; }
    public bool IncludeBags { get; set; }
    public bool HideNextButton { get; set; }
    public ExplosionMask? OverrideExplosionMask { get; set; }

    /// <summary>Whether the file has been used; it is ignored then.</summary>
    public bool Processed { get; set; }
    public bool RenderArrows { get; set; }
    public bool ClearStepBackground { get; set; }

    /// <summary>Whether the files are named by the step's identifier only and are all in one folder.</summary>
    public bool UseStepIdNaming { get; set; }

    /// <summary>The name of the export's folder; by default it is made of the current time.</summary>
    [JsonIgnore]
    public string SessionId
    {
        get => field == ""
            ? field = string.Create(CultureInfo.InvariantCulture, $"{SKU}_{Clock.LocalNow:yyyy'-'MM'-'dd'T'HH'-'mm'-'ss}")
            : field;
        set;
    } = "";

    /// <summary>Returns null if the file does not exist.</summary>
    public static ScreenshotControllerParameters? Load(string path)
    {
        if (File.Exists(path)) return JsonConvert.DeserializeObject<ScreenshotControllerParameters>(File.ReadAllText(path));
        ZEKOLogger.LogError(ZORVPlatformLogCategories.Generic, $"File at {path} does not exist");
        return null;
    }

    public void Save(string path) => SafeFile.Write(path, JsonConvert.SerializeObject(this, Formatting.Indented));

    /// <summary>Applies options from a command line. Letter case does not matter, and unknown words are ignored.</summary>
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
                    IncludeEop = true;
                    ExportStepJsonData = true;
                    UseStepIdNaming = true;
                    Archive = true;
                    ClearStepBackground = false;
                    break;
                case ['v', 'x', 'i', 'd', '=', _, ..]: Vxid = word[5..]; break;
            }
    }
}
