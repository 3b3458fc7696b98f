using Engine.Objects;

namespace Gallery;

/// <summary>
/// Shows one thing alone, with sample data and buttons for its states. Pages are found by type; a public constructor
/// without arguments is all they need.
/// </summary>
public abstract class GalleryPage
{
    public abstract string Title { get; }

    /// <summary>How the page is called on the command line.</summary>
    public string Name => GetType().Name.Replace("Page", "", StringComparison.Ordinal);

    /// <summary>Seconds until the picture says the most, for pages that move.</summary>
    public virtual double BestAfter => 0.5;

    /// <summary>Buttons beside the device: each brings the page into another state.</summary>
    public virtual IEnumerable<PageState> States => [];

    /// <summary>Builds the content under a rectangle that fills the device, measured in points.</summary>
    public abstract void Build(SceneObject root);

    /// <summary>Writes what the page has made, where that is more than a picture of it.</summary>
    public virtual void WriteFiles(string folder) { }

    public static IReadOnlyList<GalleryPage> All { get; } =
    [
        .. typeof(GalleryPage).Assembly.GetTypes()
            .Where(type => type.IsSubclassOf(typeof(GalleryPage)) && !type.IsAbstract)
            .Select(type => (GalleryPage)Activator.CreateInstance(type)!)
            .OrderBy(page => page.Project, StringComparer.Ordinal).ThenBy(page => page.Name, StringComparer.Ordinal),
    ];

    /// <summary>The project that the page belongs to.</summary>
    public string Project => GetType().Namespace!.Split('.') is [_, var project, ..] ? project : "";

    public static GalleryPage? ByName(string name) =>
        All.FirstOrDefault(page => page.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
}

public sealed record PageState(string Name, Action Show);
