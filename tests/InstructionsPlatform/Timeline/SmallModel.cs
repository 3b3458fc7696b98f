using System.Text;
using Engine.Objects;
using InstructionsLibrary;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using ModelToolkit.Model;

namespace InstructionsPlatform.Tests.Timeline;

/// <summary>Small instructions, written as the XML of their steps. There are bricks b1 to b9, each with a part p1 to p9.</summary>
internal static class SmallModel
{
    public static BuildingExperience Read(string steps) => BuildingExperienceFactory.Create(new MemoryStream(Encoding.UTF8.GetBytes($"""
        <QBXF versionMajor="9" versionMinor="0"><Bricks>{string.Concat(Enumerable.Range(1, 9).Select(static n =>
            $"""<Brick uuid="b{n}" designID="{n};1"><Part uuid="p{n}" designID="{n};1"><Bone uuid="o{n}"/></Part></Brick>"""))}</Bricks>
        <BuildingInstructions><BuildingInstruction uuid="i"><Steps>{steps}</Steps></BuildingInstruction></BuildingInstructions></QBXF>
        """)), out _);

    /// <summary>Makes a brick in the scene for each brick of the file, with the same name.</summary>
    public static Dictionary<Brick, SceneBrick> PutIntoScene(IEnumerable<Brick> bricks)
    {
        return bricks.Distinct().ToDictionary(static brick => brick, Put);

        static SceneBrick Put(Brick brick)
        {
            var made = new SceneObject(brick.PersistentId!).Add<SceneBrick>();
            made.QuickSetup(null!, brick);
            return made;
        }
    }

    public static string Names(IEnumerable<SceneBrick> bricks) => string.Join(' ', bricks.Select(static brick => brick.Name));
}
