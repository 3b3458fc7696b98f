using Engine.Devices;
using Engine.Objects;
using InstructionsPlatform.Services;
using UiTools.Orientations;

namespace InstructionsPlatform.Agents;

/// <summary>Creates presentations from their templates and gives them the shared services.</summary>
public sealed class PresentationFactory(UISortingManager uiSortingManager, HighRefreshRateManager highRefreshRateManager,
    ILocalizationService localizationService, OrientationManager? orientationManager = null, UiRect? defaultParent = null)
{
    /// <summary>The label of templates for the experience's own canvas.</summary>
    public const string DefaultPresentationDirectory = "Presentations";

    /// <summary>
    /// The label of templates for the canvas whose units have the same physical size on every device. Presentations without such a
    /// template look the same on both canvases.
    /// </summary>
    public const string NaturalScaleDirectory = "Presentations/NaturalScale";

    private readonly IReadOnlyList<Template> presentations = Templates.WithLabel(DefaultPresentationDirectory);
    private readonly IReadOnlyList<Template> naturalScalePresentations =
        [.. Templates.WithLabel(NaturalScaleDirectory), .. Templates.WithLabel(DefaultPresentationDirectory)];

    public OrientationManager OrientationManager { get; } = orientationManager
        ?? new([Orientation.LandscapeLeft, Orientation.LandscapeRight]);

    public T Create<T>(SortOrderArgument? sortOrder = null, bool useNaturalScale = false)
        where T : class => Create<T>(defaultParent, sortOrder, useNaturalScale);

    /// <summary>Uses the template of exactly this class, otherwise the first one that is assignable to it.</summary>
    public T Create<T>(UiRect? parent, SortOrderArgument? sortOrder = null, bool useNaturalScale = false) where T : class
    {
        var templates = useNaturalScale ? naturalScalePresentations : presentations;
        var template = templates.FirstOrDefault(one => one.Type == typeof(T))
            ?? templates.FirstOrDefault(one => one.Type.IsAssignableTo(typeof(T)))
                ?? throw new InvalidOperationException(
                    $"No template with the label {DefaultPresentationDirectory} makes a {typeof(T).Name}.");
        var presentation = template.Copy<Presentation>(parent?.Object);
        uiSortingManager.Process(presentation, sortOrder);
        presentation.SetSortingManager(uiSortingManager);
        presentation.HighRefreshRateManager = highRefreshRateManager;
        presentation.LocalizationService = localizationService;
        presentation.OrientationManager = OrientationManager;
        highRefreshRateManager.AddPresentation(presentation);
        return (T)(object)presentation;
    }
}
