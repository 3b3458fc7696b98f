using InstructionsPlatform.Themes;
using InstructionsPlatform.Utilities;
using Newtonsoft.Json;

namespace InstructionsPlatform.Sets;

/// <summary>The story around the steps of a sub-model: the items between the steps, and the choices after the paths.</summary>
public sealed class EnrichmentDataModel
{
    public string? ProductNumber { get; set; }
    public string? BuildingInstructionId { get; set; }
    public string? Revision { get; set; }
    public DateTime? Updated { get; set; }
    public bool DisableBags { get; set; }

    /// <summary>The film at the end of the sub-model.</summary>
    public EOAHPathConfiguration? EndOnAHigh { get; set; }
    public EnrichmentConfiguration? Configuration { get; set; }
    public List<StoryData> Paths { get; set; } = [];
    [JsonConverter(typeof(SingleOrArrayConverter<StoryChoices>))] public List<StoryChoices> StoryChoices { get; set; } = [];

    public override string ToString() => ContentJson.Write(this);
}

public sealed class EOAHPathConfiguration
{
    public bool Enabled { get; set; }
    public string VideoUrl { get; set; } = "";
    public string VideoCoverImage { get; set; } = "";
    public string TrackingName { get; set; } = "";
}

/// <summary>How the sub-model is presented.</summary>
public sealed class EnrichmentConfiguration
{
    public bool DisableZorvBagLogic { get; set; } = true;
    public bool ImagesFillContainer { get; set; }
    public bool LockProgression { get; set; }
    public string IntroVideoURL { get; set; } = "";
    public string IntroVideoCoverURL { get; set; } = "";
    public string AmbientMusic { get; set; } = "";
    public int OverrideNPSCompletion { get; set; } = 100;
    public FranchiseData? ColorTheme { get; set; }
    public bool DisablePathCardCheckmark { get; set; } = true;
}

/// <summary>The options for continuing at a node of the instruction graph.</summary>
public sealed class StoryChoices
{
    public string? ChoiceNodeUuid { get; set; }
    public string? BackgroundImageUrl { get; set; }
    public List<Choice> Choices { get; set; } = [];
}

/// <summary>One option of a choice. Older documents name the sub-model, newer ones the node of the instruction.</summary>
[method: JsonConstructor]
public sealed class Choice(string? imageUrl, string? subModelImageUrl, string? biNodeUuid, string? subModelName)
{
    [JsonProperty("biNodeUuid")] public string? Identifier { get; } = biNodeUuid ?? subModelName;
    public string? ImageUrl { get; } = imageUrl ?? subModelImageUrl;
}

/// <summary>The story of one path.</summary>
public sealed class StoryData
{
    public EOAHVideoConfiguration? EndOnAHighVideo { get; set; }
    public string Name { get; set; } = "";
    public string Uuid { get; set; } = "";
    public EnrichmentText Headline { get; set; } = new();
    public EnrichmentText Subtitle { get; set; } = new();
    public List<StoryItemData> Story { get; set; } = [];
}

public sealed class EOAHVideoConfiguration
{
    public string Url { get; set; } = "";
    public string CoverImage { get; set; } = "";
    public string TrackingName { get; set; } = "";
}

public sealed class EnrichmentText
{
    public string Text { get; set; } = "";
    [JsonIgnore] public bool IsEmpty => string.IsNullOrEmpty(Text);
}

/// <summary>An item between the steps, or a range of steps between two such items.</summary>
[JsonConverter(typeof(StoryItemConverter))]
public abstract class StoryItemData
{
    [JsonProperty(StoryTypes.Key)] public string Type { get; set; } = "";

    /// <summary>Texts and buttons around the item.</summary>
    public List<StoryItemAugmentationData> Augmentations { get; set; } = [];

    /// <summary>The item's own theme, read from <see cref="StylingUrl"/>.</summary>
    public FranchiseData? FranchiseData { get; set; }
    public string StylingUrl { get; set; } = "";

    /// <summary>Returns the name of the item in the usage statistics, which is also the name of its step.</summary>
    public abstract string GetTrackingId();
}

public sealed class VideoMediaData : StoryItemData
{
    public string LinkType { get; set; } = "Undefined";
    public string Url { get; set; } = "";
    public string Cover { get; set; } = "";
    public bool ShouldLoop { get; set; }
    public string TrackingName { get; set; } = "";

    // If a value is not set, the player uses its default.
    public bool? ShowCloseButton { get; set; }
    public bool? VideoCanBePaused { get; set; }
    public bool? ShowFullscreenButton { get; set; }
    public bool? ShowMuteButton { get; set; }
    public bool? ShowSubtitleButton { get; set; }
    public bool? AspectFill { get; set; }
    public bool? Windowed { get; set; }

    public override string GetTrackingId() => $"Video-{TrackingName}";
}

public sealed class ImageMediaData : StoryItemData
{
    public string LinkType { get; set; } = "Undefined";
    public string Cover { get; set; } = "";

    /// <summary>Uses the picture's file name without the parameters of its address, which change with the requested size.</summary>
    public override string GetTrackingId() => $"Image-{Cover.Split('?')[0].Split('/')[^1]}";
}

public sealed class BagOpeningData : StoryItemData
{
    public string BagNumber { get; set; } = "";
    public bool IsTransparent { get; set; } = true;

    public override string GetTrackingId() => $"BagOpening-{BagNumber}";
}

public sealed class StepRangesData : StoryItemData
{
    // The numbers start at 1. They are used only if there is no uuid.
    public int StartStep { get; set; } = -1;
    public int EndStep { get; set; } = -1;
    public string StartStepUuid { get; set; } = "";
    public string EndStepUuid { get; set; } = "";
    public List<StepData> Steps { get; set; } = [];

    public string? GetStartStepUuid() => UuidOf(StartStepUuid, StartStep);
    public string? GetEndStepUuid() => UuidOf(EndStepUuid, EndStep);
    public override string GetTrackingId() => $"StepRanges-{StartStepUuid}-{EndStepUuid}";

    private string? UuidOf(string uuid, int number) =>
        !string.IsNullOrEmpty(uuid) ? uuid : number > 0 && number <= Steps.Count ? Steps[number - 1].Uuid : null;
}

public sealed class StepData
{
    public string Name { get; set; } = "";
    public string Uuid { get; set; } = "";
}

/// <summary>An element that is shown around a story item.</summary>
[JsonConverter(typeof(StoryItemAugmentationConverter))]
public abstract class StoryItemAugmentationData
{
    [JsonProperty(StoryTypes.Key)] public string? Type { get; set; }
    public string? Name { get; set; }
    [JsonIgnore] public abstract bool IsEmpty { get; }
}

public sealed class StoryItemAugmentationHeadline : StoryItemAugmentationData
{
    public EnrichmentText? Text { get; set; }
    public EnrichmentText? Subtitle { get; set; }
    public override bool IsEmpty => (Text, Subtitle) is (null, null);
}

public sealed class StoryItemAugmentationNavigationButtons : StoryItemAugmentationData
{
    public EnrichmentText? BackButtonText { get; set; }
    public EnrichmentText? ContinueButtonText { get; set; }
    public override bool IsEmpty => (BackButtonText, ContinueButtonText) is (null, null);
}

public sealed class StoryItemAugmentationPopup : StoryItemAugmentationData
{
    public StoryItemPopupButton? LeftTriggerButton { get; set; }
    public StoryItemPopupButton? CenterTriggerButton { get; set; }
    public StoryItemPopupButton? RightTriggerButton { get; set; }
    public StoryItemPopupButton? BrickSeperatorButton { get; set; }
    public EnrichmentText? LegalSubtitle { get; set; }

    [JsonIgnore]
    public IEnumerable<StoryItemPopupButton> Buttons =>
        new[] { LeftTriggerButton, CenterTriggerButton, RightTriggerButton, BrickSeperatorButton }.OfType<StoryItemPopupButton>();

    public override bool IsEmpty => LegalSubtitle is null && !Buttons.Any();
}

public sealed class StoryItemPopupButton
{
    public EnrichmentText? Headline { get; set; }
    public StoryItemAugmentationTitle? BackgroundImageReference { get; set; }
    [JsonIgnore] public bool IsEmpty => (Headline, BackgroundImageReference) is (null, null);
}

public sealed class StoryItemAugmentationTitle
{
    public string? Uid { get; set; }
    public string? Title { get; set; }
    public string? Url { get; set; }
}
