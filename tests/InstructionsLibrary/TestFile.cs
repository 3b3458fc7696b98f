using System.Text;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Tests;

/// <summary>Small instruction files for tests. Versions are written as "5.14".</summary>
internal static class TestFile
{
    /// <summary>Two bricks of one part and one bone each, numbered 1 and 2.</summary>
    public const string NumberedBricks = """
        <Bricks>
          <Brick refID="1" designID="110101;1"><Part refID="1" designID="110101;1" partType="Flex">
            <Bone refID="1" position="1,0,0"/></Part></Brick>
          <Brick refID="2" designID="110101;1"><Part refID="2" designID="110101;1" partType="Flex">
            <Bone refID="2" position="2,0,0"/></Part></Brick>
        </Bricks>
        """;

    /// <summary>The same bricks, named b1 and b2, with parts p1 and p2 and bones o1 and o2.</summary>
    public const string NamedBricks = """
        <Bricks>
          <Brick uuid="b1" designID="110101;1"><Part uuid="p1" designID="110101;1" partType="Flex">
            <Bone uuid="o1" position="1,0,0"/></Part></Brick>
          <Brick uuid="b2" designID="110101;1"><Part uuid="p2" designID="110101;1" partType="Flex">
            <Bone uuid="o2" position="2,0,0"/></Part></Brick>
        </Bricks>
        """;

    public static Stream Text(string text) => new MemoryStream(Encoding.UTF8.GetBytes(text));

    public static string Root(string version, string contents) =>
        $"""<QBXF versionMajor="{version.Split('.')[0]}" versionMinor="{version.Split('.')[1]}" name="File">{contents}</QBXF>""";

    public static BuildingExperience Read(string version, string contents, BuildingExperienceFactory.Options options = default) =>
        BuildingExperienceFactory.Create(Text(Root(version, contents)), out _, options);

    public static Model ReadModel(string version, string contents) => ModelFactory.Create(Text(Root(version, contents)));

    /// <summary>Reads a file with two bricks, named as the version does, and one instruction with these steps.</summary>
    public static SubBuild ReadSteps(string version, string steps, BuildingExperienceFactory.Options options = default) => Read(version,
        version[0] < '8'
            ? $"{NumberedBricks}<BuildingInstruction><Steps>{steps}</Steps></BuildingInstruction>"
            : $"""
                {NamedBricks}
                <BuildingInstructions><BuildingInstruction uuid="i"><Steps>{steps}</Steps></BuildingInstruction></BuildingInstructions>
                """,
        options).BuildingInstructions[0].RootSubBuild;

    /// <summary>Reads a file with a single step of these contents, and returns the step's main view.</summary>
    public static View ReadView(string version, string contents, string attributes = "") =>
        ReadSteps(version, $"""<Step refID="1" uuid="s1" {attributes}>{contents}</Step>""").Steps[0].View;
}
