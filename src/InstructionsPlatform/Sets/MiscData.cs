using System.Globalization;
using System.Numerics;
using Engine.Maths;
using Engine.Time;
using InstructionsPlatform.Utilities;
using ModelToolkit.Model;
using ModelToolkit.Utilities;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace InstructionsPlatform.Sets;

/// <summary>
/// Data that were added by hand to the steps of a sub-model: callouts, lines, and the directions from which bricks fly in.
/// </summary>
public sealed class MiscDataSubmodel
{
    public string? Id { get; set; }

    /// <summary>The last change of the instructions for which the data were made.</summary>
    public string? BiLastModifiedDate { get; set; }
    public List<MiscDataBuildingInstruction> BuildingInstructions { get; set; } = [];
    public bool ShouldAnimateBricks { get; set; }
    public string Version { get; set; } = "2";

    /// <param name="firstInstruction">
    /// Returns the id of the instruction for documents without a version, which contain the paths of one instruction only.
    /// </param>
    public static MiscDataSubmodel Read(string text, Func<string?> firstInstruction)
    {
        if (JObject.Parse(text)["version"] is { } version && version.ToString() != "") return ContentJson.Read<MiscDataSubmodel>(text)!;
        var old = ContentJson.Read<MiscDataSubmodel_Old>(text)!;
        return new()
        {
            Id = old.Id,
            BiLastModifiedDate = old.BiLastModifiedDate,
            ShouldAnimateBricks = old.ShouldAnimateBricks,
            BuildingInstructions = [new() { Id = firstInstruction(), Paths = old.Paths }],
        };
    }

    public MiscDataBuildingInstruction? GetMiscDataForBuildingInstruction(string buildingInstructionId) =>
        BuildingInstructions.Find(instruction => instruction.Id == buildingInstructionId);

    public override string ToString() => ContentJson.Write(this);

    private sealed class MiscDataSubmodel_Old
    {
        public string? Id { get; set; }
        public string? BiLastModifiedDate { get; set; }
        public List<MiscDataPath> Paths { get; set; } = [];
        public bool ShouldAnimateBricks { get; set; }
    }
}

public sealed class MiscDataBuildingInstruction
{
    public string? Id { get; set; }
    public List<MiscDataPath> Paths { get; set; } = [];
}

public sealed class MiscDataPath
{
    /// <summary>The name of the path.</summary>
    public string? Id { get; set; }
    public List<MiscDataStep> Steps { get; set; } = [];

    public MiscDataStep? GetMiscDataForStep(string stepName) => Steps.Find(step => step.Id == stepName);
}

public sealed class MiscDataStep
{
    /// <summary>The name of the step.</summary>
    public string? Id { get; set; }
    public AdvCalloutsStep? AdvCallouts { get; set; }
    public List<LineModel>? Lines { get; set; }
    public List<BrickAnimationData>? BrickAnimationData { get; set; }
    public bool ShouldIgnoreStep { get; set; }
}

/// <summary>A button in a step that opens a window with another view of it.</summary>
public sealed class AdvCalloutsStep
{
    public ContentInfoModel? Info { get; set; }
    public int CameraType { get; set; }
    public Vector3 CameraPosition { get; set; }
    public Vector3 CameraRotation { get; set; }
    public int ButtonPrefabId { get; set; }
    public Vector3 WidgetPosition { get; set; }
    public bool WidgetPositionInWorldSpace { get; set; } = true;
    public Vector2 WidgetPivot { get; set; } = new(0, 1);
    public int WindowPrefabId { get; set; }

    /// <summary>Whether the window opens out of the button.</summary>
    public bool IsWindowLinkedToButton { get; set; } = true;
    public Vector2 WindowPosition { get; set; }
    public Vector2 WindowSize { get; set; }

    /// <summary>Whether the window keeps <see cref="AspectRatio"/>.</summary>
    public bool UseAspectRatio { get; set; }
    public WindowAspectRatio AspectRatio { get; set; }
    public int FocusAreaPrefabId { get; set; }
    public AdvCalloutsVisibilityConfig MainView { get; set; } = new();
    public AdvCalloutsFocusConfig MainViewFocusAreas { get; set; } = new();

    /// <summary>If it is null, there is neither a button nor a window.</summary>
    public AdvCalloutsVisibilityConfig? WidgetView { get; set; } = new();

    public AdvCalloutsFocusConfig WidgetViewFocusAreas { get; set; } = new();

    /// <summary>Returns a deep copy.</summary>
    public AdvCalloutsStep Clone() => ContentJson.Read<AdvCalloutsStep>(ContentJson.Write(this))!;
}

public enum WindowAspectRatio { Ratio1ON1, Ratio3ON4, Ratio4ON3, Ratio9ON16, Ratio16ON9 }

public sealed class AdvCalloutsVisibilityConfig
{
    public SceneBrickVisibility MainSubBuildVisibility { get; set; }
    public SceneBrickVisibility CurrentSubBuildVisibility { get; set; }

    /// <summary>The bricks with a visibility of their own.</summary>
    public List<BrickVisibility> Bricks { get; set; } = [];
}

public sealed class BrickVisibility
{
    /// <summary>The persistent id of the brick.</summary>
    public string? Id { get; set; }
    public SceneBrickVisibility Visibility { get; set; }
}

public sealed class AdvCalloutsFocusConfig
{
    public int FocusAreaRadius { get; set; } = 64;
    public List<Vector3> FocusArea { get; set; } = [];
}

/// <summary>The author and the time of the last edit.</summary>
public sealed class ContentInfoModel
{
    public string? LastModifiedDate { get; set; }
    public string? Device { get; set; }

    [JsonIgnore] public bool IsNotAutogeneratedOnDeserialize => !string.IsNullOrEmpty(LastModifiedDate);

    /// <summary>Creates the data for an edit that is made now on this device.</summary>
    public static ContentInfoModel New() => new()
    {
        LastModifiedDate = Clock.LocalNow.ToString(CultureInfo.InvariantCulture),
        Device = $"{DeviceUtils.DeviceModel}/{DeviceUtils.DeviceName}",
    };
}

/// <summary>A line that was added to a step by hand, to show how something is aligned.</summary>
public sealed class LineModel
{
    public ContentInfoModel? Info { get; set; }
    public List<Vector3> Points { get; set; } = [];
    public LineStyle Style { get; set; }
    [JsonConverter(typeof(ColorPartsConverter))] public Color Color { get; set; } = new(0, 1, 0);
    public float Size { get; set; }

    /// <summary>Whether bricks in front of the line hide it.</summary>
    public bool DepthAware { get; set; }

    /// <summary>Reads and writes the colour as four numbers, unlike colours elsewhere in the documents.</summary>
    private sealed class ColorPartsConverter : JsonConverter<Color>
    {
        public override Color ReadJson(JsonReader reader, Type objectType, Color existingValue, bool hasExistingValue,
            JsonSerializer serializer) =>
            serializer.Deserialize<Parts>(reader) is { } color ? new(color.R, color.G, color.B, color.A) : existingValue;

        public override void WriteJson(JsonWriter writer, Color value, JsonSerializer serializer) =>
            serializer.Serialize(writer, new Parts(value.R, value.G, value.B, value.A));

        private sealed record Parts(float R, float G, float B, float A);
    }
}

public enum LineStyle { Solid, Dash, Dot, DashDot, DashDotDot }

/// <summary>The movement of a brick to its place.</summary>
[JsonObject(NamingStrategyType = typeof(DefaultNamingStrategy))]
public sealed class BrickAnimationData
{
    /// <summary>Written as a number; a name is accepted too.</summary>
    public BrickAnimationDirection AnimationDirection { get; set; }

    /// <summary>The persistent id of the brick.</summary>
    public string? BrickId { get; set; }
    public float Distance { get; set; } = 1.8f;
}

/// <summary>The direction from which a brick comes.</summary>
public enum BrickAnimationDirection { None, Up, Down, Right, Left, Forward, Back }
