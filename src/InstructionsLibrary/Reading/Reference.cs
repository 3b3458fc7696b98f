using System.Globalization;

namespace InstructionsLibrary.Reading;

/// <summary>How a file names an object: by a number up to version 7 of the format, by a uuid since. Both share one table per
/// kind.</summary>
internal readonly record struct Reference(string? Key, bool IsNumber)
{
    public static implicit operator Reference(int number) =>
        new(number == -1 ? null : number.ToString(CultureInfo.InvariantCulture), true);

    public static implicit operator Reference(string? uuid) => new(uuid, false);

    public bool IsNone => string.IsNullOrWhiteSpace(Key);
}
