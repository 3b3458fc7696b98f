using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

/// <summary>
/// The map gives the order of a project's folders, and each folder uses only what lies below it, so that one can be read, changed
/// or taken out without the others.
/// </summary>
public partial class FoldersTests
{
    [Fact]
    public void Each_folder_uses_only_those_below_it()
    {
        var project = typeof(FoldersTests).Assembly.GetName().Name!.Replace(".Tests", "").Replace("Journeys", "Desktop");
        var files = (from path in Directory.GetFiles(Path.Combine(House(), "src", project), "*.cs", SearchOption.AllDirectories)
                     let place = Path.GetRelativePath(Path.Combine(House(), "src", project), path)
                     where place.Contains('/')
                     select new SourceFile(place, place.Split('/')[0], CommentsAndTexts().Replace(File.ReadAllText(path), ""))).ToArray();
        var (there, listed) = (files.Select(file => file.Folder).Distinct().ToArray(), FoldersIn(project));
        var changes = there.Except(listed).Select(folder => $"{folder} has no line")
            .Concat(listed.Except(there).Select(folder => $"{folder} is gone"));
        Assert.True(!changes.Any(), $"docs/map.md lists the folders of {project} under \"Folders\": {string.Join(", ", changes)}.");

        var homes = files.SelectMany(file => Types().Matches(file.Text).Select(type => (type.Groups[1].Value, file)))
            .ToLookup(pair => pair.Value, pair => pair.file);
        var wrong = from file in files
                    from name in Names().Matches(file.Text).Select(name => name.Value).Distinct()
                    from home in homes[name]
                    where file.Sees(home.Namespace) && Array.IndexOf(listed, home.Folder) < Array.IndexOf(listed, file.Folder)
                    select $"{file.Place} uses {name} of {home.Place}";
        Assert.True(!wrong.Any(), $"These use something above them, in the order of docs/map.md:\n{string.Join('\n', wrong)}");
    }

    /// <summary>Reads the list below the project's name.</summary>
    private static string[] FoldersIn(string project) =>
    [
        .. File.ReadLines(Path.Combine(House(), "docs", "map.md")).SkipWhile(line => line != $"### {project}").Skip(1)
            .TakeWhile(line => !line.StartsWith('#')).Select(line => Folder().Match(line)).Where(folder => folder.Success)
            .Select(folder => folder.Groups[1].Value),
    ];

    private static string House([CallerFilePath] string here = "") => Path.GetDirectoryName(Path.GetDirectoryName(here))!;

    [GeneratedRegex(@"//[^\n]*|""(?:[^""\\\n]|\\.)*""")]
    private static partial Regex CommentsAndTexts();

    [GeneratedRegex(@"^(?:\w+ )*(?:class|interface|struct|enum|record(?: struct| class)?|delegate [\w<>?\[\], .]+?) ([A-Z]\w*)",
        RegexOptions.Multiline)]
    private static partial Regex Types();

    [GeneratedRegex(@"\b[A-Z]\w*")]
    private static partial Regex Names();

    [GeneratedRegex("^- `([^`]+)`")]
    private static partial Regex Folder();

    private sealed partial record SourceFile(string Place, string Folder, string Text)
    {
        private readonly HashSet<string> usings = [.. Usings().Matches(Text).Select(match => match.Groups[1].Value)];

        public string Namespace { get; } = Own().Match(Text).Groups[1].Value;

        public bool Sees(string other) => usings.Contains(other) || $"{Namespace}.".StartsWith($"{other}.", StringComparison.Ordinal);

        [GeneratedRegex(@"^namespace ([\w.]+)", RegexOptions.Multiline)]
        private static partial Regex Own();

        [GeneratedRegex(@"^using (?:static )?([\w.]+);", RegexOptions.Multiline)]
        private static partial Regex Usings();
    }
}
