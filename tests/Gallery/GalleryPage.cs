using Engine.Objects;

namespace Gallery;

/// <summary>
/// Shows one part of the program alone, with sample data and buttons for its states. Pages are found by type and need only a
/// public constructor without arguments.
/// </summary>
public abstract class GalleryPage
{
    public abstract string Title { get; }

    /// <summary>The page's name on the command line.</summary>
    public string Name => GetType().Name.Replace("Page", "", StringComparison.Ordinal);

    /// <summary>The best time for a picture, in seconds after the page has opened, for pages that move.</summary>
    public virtual double BestAfter => 0.5;

    /// <summary>Buttons beside the device: each brings the page into another state.</summary>
    public virtual IEnumerable<PageState> States => [];

    /// <summary>Builds the content under a rectangle that fills the device, measured in points.</summary>
    public abstract void Build(SceneObject root);

    /// <summary>Writes the files that the page has created, if its result is more than a picture.</summary>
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
