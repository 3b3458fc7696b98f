/*
 * Offers two ways to read a parsed file, as a whole building experience or as a bare model. The
 * sealed loaders differ only in the major version that they pass to their common base, QbxfLoader.
 */
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Reading;

/// <summary>Reads files of one major version.</summary>
internal interface ILoader
{
    (BuildingExperience Experience, QbxfVersion Version) CreateBuildingExperience(Element root);

    (Model Model, QbxfVersion Version) CreateModel(Element root);
}

internal sealed class Qbxf5Loader() : QbxfLoader(5);

internal sealed class Qbxf6Loader() : QbxfLoader(6);

internal sealed class Qbxf7Loader() : QbxfLoader(7);

internal sealed class Qbxf8Loader() : QbxfLoader(8);

internal sealed class Qbxf9Loader() : QbxfLoader(9);
