/*
 * Looks up a child element that must exist, throwing FormatException when it is absent.
 */
namespace InstructionsLibrary.Reading;

internal static class XmlExtensions
{
    public static Element SelectRequiredNode(this Element element, string name) =>
        element.Child(name) is { Exists: true } child ? child : throw new FormatException($"Required XML tag not found {name}");
}
