/*
 * Parses the XML once on construction, then answers each request by running its path as an XPath
 * query from the root element. All getters go through Find, and the numeric ones fall back to a
 * logged warning and 0.
 */
using System.Globalization;
using System.Numerics;
using System.Xml;
using Foundation.Logging;
using Foundation.Text;

namespace ModelToolkit.Utilities;

/// <summary>Settings out of an XML text. Paths start below its root element.</summary>
public sealed class Preferences(string xml)
{
    private readonly XmlDocument preferencesDocument = xml.GetXmlDocument();

    public string GetPrefAsString(string preferencesPath) => Find(preferencesPath) ?? "";

    /// <summary>
    /// The invariant culture keeps results independent of the machine's language. "1.5" is no
    /// integer, so it ends in Missing just as an absent node does.
    /// </summary>
    public int GetPrefAsInt(string preferencesPath) =>
        int.TryParse(Find(preferencesPath), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number)
            ? number
            : Missing(preferencesPath);

    public float GetPrefAsFloat(string preferencesPath) =>
        float.TryParse(Find(preferencesPath), NumberStyles.Float, CultureInfo.InvariantCulture, out var number)
            ? number
            : Missing(preferencesPath);

    public Vector3 GetPrefAsVector3(string preferencesPath) => Utils.ReadVector3(GetPrefAsString(preferencesPath));
    public string[]? GetPrefAsStringArr(string preferencesPath) => Find(preferencesPath)?.Split(',');

    /// <summary>
    /// LastChild steps over an XML declaration that stands before the root.
    /// </summary>
    private string? Find(string path) => preferencesDocument.LastChild!.SelectSingleNode(path)?.InnerText;

    private static int Missing(string path)
    {
        ZEKOLogger.LogWarning(ModelSDKLogCategories.Utils, $"Couldn't find pref at {path}");
        return 0;
    }
}
