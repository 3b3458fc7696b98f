using System.Globalization;
using Foundation.Logging;

namespace App.Sets;

/// <summary>The address of an exercise that opens building instructions.</summary>
public static class ZorvAddress
{
    private static readonly IMoskLogger logger = new MoskLogger(typeof(ZorvAddress));

    /// <summary>
    /// Parses a set number, a sub-model and a path that are separated by semicolons. The set number is -1 if the text is
    /// invalid.
    /// </summary>
    public static (int SkuNumber, string Model, string Path) Parse(string? address)
    {
        if (address?.Split(';') is [var number, var model, var path]
            && int.TryParse(number, CultureInfo.InvariantCulture, out var skuNumber)) return (skuNumber, model, path);
        logger.Warning("Invalid zorv parameter format in exercise!");
        return (-1, "", "");
    }
}
