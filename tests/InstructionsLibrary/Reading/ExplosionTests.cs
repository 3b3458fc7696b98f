/*
 * Checks how the explosions of a step are read: how they nest, which parts they move, and how
 * variants, deformations and arrows reach those parts. TestFile.ReadView wraps a fragment in a
 * file of the given version and returns the view. Unknown parts in an explosion's list are passed
 * over, but a change that fits none of its parts is an error.
 */
using System.Numerics;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Tests.Reading;

public sealed class ExplosionTests
{
    /// <summary>
    /// Mixes both ways of nesting. For 5.5 the parentRef counts, so b and c hang below a and the
    /// enclosed "inner" is left out. For 5.6 and 7.0 the enclosed element counts, and b and c are
    /// left out. An explosion naming itself as parent stays at the top in each case.
    /// </summary>
    private const string Flat = """
        <Explode refID="1" name="a"><Explode refID="4" name="inner"/></Explode>
        <Explode refID="2" name="b" parentRef="1"/>
        <Explode refID="3" name="c" parentRef="2"/>
        <Explode refID="5" name="self" parentRef="5"/>
        """;

    [Theory]
    [InlineData("5.5", "a(b(c)) self")]
    [InlineData("5.6", "a(inner) self")]
    [InlineData("7.0", "a(inner) self")]
    public void Explosions_were_nested_by_naming_their_parent(string version, string tree) =>
        Assert.Equal(tree, Draw(TestFile.ReadView(version, Flat).Explosions));

    /// <summary>
    /// Writes children in brackets behind their parent, so b holding c becomes "b(c)".
    /// </summary>
    private static string Draw(List<Explode> explosions) =>
        string.Join(' ',
            explosions.Select(explosion => explosion.Name + (explosion.Explosions.Count > 0 ? $"({Draw(explosion.Explosions)})" : "")));

    [Fact]
    public void Parts_are_moved_bent_and_shown_with_arrows()
    {
        var explosion = TestFile.ReadView("8.0", """
            <Explode uuid="e" position="1,0,0" explosionPosition="1,5,0">
              <Part partRef="p1"/><Part partRef="missing"/><Part partRef="p2"/><Part partRef="p1"/>
              <PartVariant partRef="p2" variantID="7;1"/>
              <PartDeformation type="Flex" partRef="p1"><Bone index="0" position="0,9,0"/></PartDeformation>
              <PartDeformation partRef="missing"><Bone index="99"/></PartDeformation>
              <Arrow boneRef="o1" headTip="true" headOffset="0.5" tailTangent="0,1,0" reverseDirection="yes" color="4"/>
            </Explode>
            """).Explosions[0];
        // The missing part leaves no gap: index 1 is p2, and index 2 is the second mention of p1.
        var (first, second, repeated) = (explosion.ExplodedParts[0], explosion.ExplodedParts[1], explosion.ExplodedParts[2]);
        Assert.Equal((new Vector3(1, 0, 0), new Vector3(1, 5, 0)),
            (explosion.RigTransformation.Position.Value, explosion.ExplodedTransformation.Position.Value));
        Assert.Equal(new Identifier(7, "1"), second.Variant);
        var deformed = Assert.IsType<SkeletalDeformation>(first.PartDeformation).DeformedBones;
        Assert.Equal(new Vector3(0, 9, 0), deformed[first.Part.Bones[0]].Position.Value);
        // When a part is listed twice, the deformation goes to its first entry.
        Assert.Null(repeated.PartDeformation);

        var arrow = Assert.Single(first.Arrows);
        // The reversed direction swaps the ends, so the headOffset of 0.5 arrives at the tail and
        // the tailTangent at the head.
        Assert.Equal((Arrow.TipStyle.Flat, Arrow.TipStyle.Pointed, 0.5f), (arrow.Head.Tip, arrow.Tail.Tip, arrow.Tail.Offset));
        Assert.Equal(Vector3.UnitY, arrow.Head.Tangent.Value);
        Assert.Equal((4, 1), (arrow.ColorId, arrow.LocalDesign.Style));
    }

    /// <summary>
    /// The arrow does not state a tip, so the version alone decides it.
    /// </summary>
    [Theory]
    [InlineData("5.14", Arrow.TipStyle.Flat)]
    [InlineData("6.0", Arrow.TipStyle.Pointed)]
    public void Arrows_are_pointed_since_version_6(string version, Arrow.TipStyle tip) => Assert.Equal(tip, TestFile.ReadView(version, """
        <Explode refID="1"><Parts partRefs="1,99"/><Arrow boneRef="1"/></Explode>
        """).Explosions[0].ExplodedParts[0].Arrows[0].Head.Tip);

    /// <summary>
    /// The explosion holds only p1, so changes to others are refused, as are those that name no
    /// part or bone.
    /// </summary>
    [Theory]
    [InlineData("""<PartVariant partRef="p2"/>""")]
    [InlineData("""<PartDeformation type="Flex"/>""")]
    [InlineData("""<PartDeformation type="Flex" partRef="p1"><Bone index="1"/></PartDeformation>""")]
    [InlineData("""<PartDeformation type="Flex" partRef="p1"><Bone/><Bone/></PartDeformation>""")]
    [InlineData("""<Arrow boneRef="o2"/>""")]
    [InlineData("""<Arrow/>""")]
    public void Nothing_but_the_explosions_own_parts_can_be_changed(string change) =>
        Assert.Throws<FormatException>(() => TestFile.ReadView("8.0", $"""<Explode uuid="e"><Part partRef="p1"/>{change}</Explode>"""));
}
