namespace InstructionsLibrary.Reading;

internal static class XmlExtensions
{
    public static Element SelectRequiredNode(this Element element, string name) =>
        element.Child(name) ?? throw new FormatException($"Required XML tag not found {name}");

    public static string SelectRequiredAttribute(this Element element, string name) =>
        element.Attribute(name) ?? throw new FormatException($"Required Attribute not found {name}");
}
