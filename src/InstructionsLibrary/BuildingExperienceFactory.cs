using InstructionsLibrary.DerivedData;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Reading;

namespace InstructionsLibrary;

/// <summary>Reads a file as building instructions, complete with all that follows from its contents.</summary>
public static class BuildingExperienceFactory
{
    [Flags]
    public enum Options
    {
        None = 0,

        /// <summary>A sub-build that is built several times is repeated in its step, with steps of its own for each copy.</summary>
        DuplicateMultibuildMaster = 1,
    }

    /// <exception cref="VersionException">The file's version cannot be read.</exception>
    /// <exception cref="FormatException">Anything else is wrong with the file.</exception>
    public static BuildingExperience Create(Stream stream, out (int Major, int Minor) version, Options options = Options.None)
    {
        var (experience, read) = LoaderFactory.Load(stream, "Failed to load building experience: {0}", (loader, root) =>
        {
            var result = loader.CreateBuildingExperience(root);
            DerivedDataGenerator.Finish(result.Experience, result.Version, options.HasFlag(Options.DuplicateMultibuildMaster));
            return result;
        });
        version = (read.Major, read.Minor);
        return experience;
    }
}
