using System.Text;

namespace Gallery.InstructionsLibrary;

/// <summary>Malicious instruction files, which must soon lead to a clear error.</summary>
internal static class HostileFiles
{
    public static IReadOnlyDictionary<string, Func<string>> All { get; } = new Dictionary<string, Func<string>>
    {
        ["Too new"] = () => """<QBXF versionMajor="10" versionMinor="2"/>""",
        ["Cut off"] = () => """<QBXF versionMajor="9" name="Duck"><Bricks><Brick uuid="feet" desi""",
        ["Entities"] = () => """<!DOCTYPE QBXF [<!ENTITY a "ha"><!ENTITY b "&a;&a;&a;">]><QBXF versionMajor="9" name="&b;"/>""",
        ["Endless nesting"] = () => Instruction(Nest(100_000)),
        ["Self reference"] = () => Instruction("""
            <Step uuid="s1"><SubBuild uuid="x" name="Mirror"><Step uuid="s2"><MultiBuild masterSubBuildRef="x"/></Step></SubBuild></Step>
            """),
    };

    private static string Instruction(string steps) =>
        $"""<QBXF versionMajor="9"><BuildingInstructions><BuildingInstruction uuid="i"><Steps>""" +
            $"""{steps}</Steps></BuildingInstruction></BuildingInstructions></QBXF>""";

    private static string Nest(int depth)
    {
        var text = new StringBuilder();
        for (var i = 0; i < depth; i++) text.Append($"<Step uuid='s{i}'><SubBuild uuid='b{i}'>");
        for (var i = 0; i < depth; i++) text.Append("</SubBuild></Step>");
        return text.ToString();
    }
}
