using InstructionsLibrary.Bricks;
using InstructionsLibrary.Reading;

namespace InstructionsLibrary;

/// <summary>Reads a file as plain bricks.</summary>
public static class ModelFactory
{
    /// <exception cref="VersionException">The file's version cannot be read.</exception>
    /// <exception cref="FormatException">Anything else is wrong with the file.</exception>
    public static Model Create(Stream stream) =>
        LoaderFactory.Load(stream, "Failed to load model: {0}", (loader, root) => loader.CreateModel(root).Model);
}
