#:project ../src/AssetPacks/AssetPacks.csproj
// Composes the figures' sounds and pictures and writes their asset packs: dotnet run tools/asset-packs.cs
//
// A pack holds its whole history. Sounds are lists of notes, pictures are lists of arcs and lines on the display of
// 120 × 90 points; a point is one byte, a colour of the figure's palette.

using System.Runtime.CompilerServices;
using AssetPacks;
using static AssetPacks.AssetUpdateCommand;

const int Width = 120, Height = 90, SamplesPerSecond = 8000;
const byte Night = 0, White = 1;

var root = Path.Combine(Path.GetDirectoryName(SourceFile())!, "..", "content", "AssetPack");

// Each figure has a pitch and eyes of its own.
Write("Pelto", pitch: 0, eye: 11, [new(10, 0, 1, 100), new(10, 0, 2, 180), new(10, 0, 3, 220)]);
Write("Varno", pitch: -5, eye: 9, [new(10, 0, 1, 112), new(10, 0, 2, 190), new(10, 0, 3, 233)]);
Write("Lirra", pitch: 4, eye: 13, [new(10, 0, 1, 4), new(10, 0, 2, 11), new(10, 0, 3, 18)]);

void Write(string figure, int pitch, int eye, VersionModel[] versions)
{
    var (table, contents) = (new MemoryStream(), new MemoryStream());

    Version(versions[0],
        Sound(1, "C5 E5 G5"), // hello
        Sound(2, "G5 C6"), // a coin
        Sound(3, "C5 G5"), // a jump
        Sound(4, "G5 E5 C5"), // good night
        Face(101, eye, smile: 12), Face(102, eye, smile: -8), Face(103, 2, smile: 6),
        Frames(201, 101, 101, 103, 101), // looks, and blinks
        Frames(202, 102, 103, 103, 102),
        Rules(301, "coin=1 race=3 portal=10"));

    Version(versions[1],
        Sound(2, "G5 C6 E6"),
        Sound(5, "C5 E5 G5 C6 G5 C6"), // the finish
        Face(104, eye + 2, smile: 16),
        Frames(203, 101, 104, 101, 104), // laughs
        Rules(301, "coin=1 race=3 portal=10 dash=30"));

    Version(versions[2],
        Sound(1, "C5 E5 G5 E5 G5"),
        new(Delete, 4, AssetType.RawSound8kHz, []),
        Sound(6, "G5 D5 B4 G4"), // sleep well
        Face(105, 2, smile: 0),
        Frames(204, 103, 105, 105, 105),
        Rules(301, "coin=1 race=3 portal=10 dash=30 friends=2"));

    var name = $"{figure}_AssetPack-{versions[^1].ToShortString(useDashes: true)}.bin";
    Directory.CreateDirectory(Path.Combine(root, figure));
    File.WriteAllBytes(Path.Combine(root, figure, name),
        [.. BitConverter.GetBytes((int)table.Length), .. table.ToArray(), .. contents.ToArray()]);
    Console.WriteLine($"{name}: {4 + table.Length + contents.Length:N0} bytes");

    void Version(VersionModel version, params Step[] steps)
    {
        table.WriteUInt32(version.ToUInt32());
        table.WriteUInt32((uint)steps.Length);
        foreach (var (command, id, type, data) in steps)
        {
            table.WriteUInt32(AssetUpdateEntry.Length);
            table.WriteUInt32(id);
            table.WriteUInt32((uint)contents.Length);
            table.WriteUInt32((uint)data.Length);
            table.WriteUInt16((ushort)command);
            table.WriteUInt16((ushort)type);
            contents.Write(data);
        }
    }

    Step Sound(uint id, string notes) => new(Add, id, AssetType.RawSound8kHz, Play(notes, pitch));
}

static Step Frames(uint id, params byte[] faces) => new(Add, id, AssetType.Animation, faces);
static Step Rules(uint id, string text) => new(Add, id, AssetType.Game, AssetPipelineConfig.Encoding.GetBytes(text));

// Each note lasts an eighth of a second, rings out like a bell and is unsigned, with silence at 128.
static byte[] Play(string notes, int pitch)
{
    const int samples = SamplesPerSecond / 8;
    return [.. notes.Split(' ').SelectMany(note =>
    {
        var halfTones = "C D EF G A B".IndexOf(note[0]) + 12 * (note[1] - '4') - 9 + pitch; // from the A of 440 Hz
        var frequency = 440 * Math.Pow(2, halfTones / 12.0);
        return Enumerable.Range(0, samples).Select(i =>
            (byte)(128 + 100 * Math.Exp(-4.0 * i / samples) * Math.Sin(2 * Math.PI * frequency * i / SamplesPerSecond)));
    })];
}

// Two eyes and a mouth that smiles or not.
static Step Face(uint id, int eye, int smile)
{
    var picture = new byte[Width * Height];
    for (var y = 0; y < Height; y++)
        for (var x = 0; x < Width; x++)
        {
            var (toEye, toMiddle) = (Math.Abs(x - Width / 2) - 28, Math.Abs(x - Width / 2));
            var isEye = toEye * toEye + (y - 34) * (y - 34) <= eye * eye;
            var mouth = 64 + smile * (1 - toMiddle * toMiddle / (24.0 * 24)) - smile / 2.0;
            var isMouth = toMiddle <= 24 && Math.Abs(y - mouth) <= 2;
            picture[y * Width + x] = isEye || isMouth ? White : Night;
        }
    return new(Add, id, AssetType.PixelAtlas, picture);
}

static string SourceFile([CallerFilePath] string path = "") => path;

internal sealed record Step(AssetUpdateCommand Command, uint Id, AssetType Type, byte[] Data);
