using System.Globalization;
using System.Numerics;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;
using InstructionsLibrary.Reading;

namespace InstructionsLibrary.Tests.Reading;

public sealed class ValueTests : IDisposable
{
    private readonly List<XmlTree> trees = [];

    public void Dispose() => trees.ForEach(tree => tree.Dispose());

    private Element With(string value) => Parse($"<e a='{value}'/>");

    private Element Parse(string text)
    {
        trees.Add(XmlTree.Load(TestFile.Text(text)));
        return trees[^1].Document.Child("e");
    }

    [Theory]
    [InlineData("+12", 12)]
    [InlineData(" 7 ", 7)]
    [InlineData("-2147483648", int.MinValue)]
    [InlineData("1.5", null)]
    [InlineData("", null)]
    [InlineData("2147483648", null)]
    public void Whole_numbers(string text, int? value)
    {
        if (value is null) Assert.Throws<FormatException>(() => With(text).ReadInt("a"));
        else Assert.Equal(value, With(text).ReadInt("a"));
    }

    [Fact]
    public void Numbers_are_read_to_the_last_bit()
    {
        string[] special = ["0", "-0", "-0.0", "1.", ".5", "-.5", "00000001", "12345678", "123456789", "0.0000001", "9999999.9", "+1",
            " 1 ", "1e3", "-1.5E-3"];
        var random = new Random(1);
        var many = Enumerable.Range(0, 100_000)
            .Select(_ => (random.Next(100_000_000) / Math.Pow(10, random.Next(9))).ToString("0.#######", CultureInfo.InvariantCulture));
        foreach (var text in special.Concat(many))
            Assert.Equal(BitConverter.SingleToInt32Bits(float.Parse(text, CultureInfo.InvariantCulture)),
                BitConverter.SingleToInt32Bits(With(text).ReadFloat("a")));
        foreach (var text in (string[])["", "-", ".", "1.2.3", "--1", "1-", "NaN", "-Infinity", "1e400"])
            Assert.Throws<FormatException>(() => With(text).ReadFloat("a"));
    }

    [Fact]
    public void Long_texts_are_read_whole()
    {
        for (var length = 250; length < 260; length++)
        {
            var text = new string('x', length) + "😀" + new string('y', 300);
            Assert.Equal(text, With(text).ReadString("a"));
        }
        Assert.Equal("a<b & c", With("a&lt;b &amp; c").ReadString("a"));
    }

    [Fact]
    public void Lists_of_the_wrong_length_read_as_the_default_and_bad_numbers_fail()
    {
        Assert.Equal(new Vector3(1.5f, 2, -30), With("1.5, 2,-3e1").ReadVector3("a"));
        Assert.Equal(Vector3.Zero, With("1,5").ReadVector3("a"));
        Assert.Throws<FormatException>(() => With("1,2,x").ReadVector3("a"));
        Assert.Equal(Quaternion.Identity, With("1,2,3").ReadQuaternion("a"));
        Assert.Null(With("").ReadOptionalVector2("a"));
        Assert.Null(With("1,2,3,4,5").ReadOptionalBox("a"));
        Assert.Equal(new Box(new Vector3(1, 2, 3), new Vector3(4, 5, 6)), With("1,2,3,4,5,6").ReadBox("a"));
        Assert.Empty(With("").ReadIntList("a"));
        Assert.Equal([3, 4], With("3,4").ReadIntList("a"));
        Assert.Throws<FormatException>(() => With("3,,4").ReadIntList("a"));
        Assert.Equal(15, With("1,5").ReadFloat("a"));
    }

    [Fact]
    public void Numbers_are_read_and_written_alike_in_every_country()
    {
        var before = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("de-DE");
        try
        {
            Assert.Equal(1.5f, With("1.5").ReadFloat("a"));
            Assert.Equal("(Position: <1.5, 2, 3>, Rotation: {X:0 Y:0.5 Z:0 W:1})",
                new Transformation(new Vector3(1.5f, 2, 3), new Quaternion(0, 0.5f, 0, 1)).ToString());
        }
        finally
        {
            CultureInfo.CurrentCulture = before;
        }
    }

    [Fact]
    public void A_matrix_stands_above_position_and_rotation()
    {
        Element Both(string matrix) => Parse($"<e transformation='{matrix}' position='9,9,9'/>");
        var turned = Both("0,0,-1,0,1,0,1,0,0,4,5,6").ReadTransformation();
        Assert.Equal(new Vector3(4, 5, 6), turned.Position.Value);
        Assert.Equal(0, (Vector3.Transform(Vector3.UnitX, turned.Rotation.Value) - new Vector3(0, 0, -1)).Length(), 1e-5f);
        Assert.Equal(Vector3.Zero, Both("1,0,0").ReadTransformation().Position.Value);

        var exploded = Parse("<e explosionPosition='1,2,3'/>").ReadTransformation("explosion");
        Assert.Equal(new Transformation(new Vector3(1, 2, 3), Quaternion.Identity), exploded);
    }

    [Theory]
    [InlineData("TRUE", true)]
    [InlineData("Yes", true)]
    [InlineData("1", true)]
    [InlineData("2", false)]
    [InlineData("on", false)]
    [InlineData("", false)]
    public void Booleans(string text, bool value) => Assert.Equal(value, With(text).ReadBoolean("a"));

    [Theory]
    [InlineData("flex", Part.Type.Flex)]
    [InlineData(" Flex ", Part.Type.Flex)]
    [InlineData("1", Part.Type.Flex)]
    [InlineData("Rigid, Flex", Part.Type.Flex)]
    [InlineData("3", null)]
    [InlineData("Bent", null)]
    [InlineData("", null)]
    public void Enumerations(string text, Part.Type? value)
    {
        if (value is null)
            Assert.Equal($"String ({text}) is not an encoded enum of type (InstructionsLibrary.Bricks.Part+Type)",
                Assert.Throws<FormatException>(() => GenericParser.ParseEnum<Part.Type>(text)).Message);
        else Assert.Equal(value, GenericParser.ParseEnum<Part.Type>(text));
    }

    [Fact]
    public void Surfaces_and_decorations_leave_out_entries_that_are_no_pairs()
    {
        Assert.Equal([new(21, SurfaceDescription.Shader.ShinyPlastic), new(3, SurfaceDescription.Shader.Rubber)],
            Surfaces("21:ShinyPlastic,7,3:9"));
        Assert.Throws<FormatException>(() => Surfaces("x:0"));
        var decorations = With("300_7;2:Front,x:y:z,a;b;c:Back").ReadDecorationDescriptions("a");
        Assert.Equal([new("300_7;2", "Front", "300_7", "2"), new("a;b;c", "Back", "a;b;c", "")], decorations);

        List<SurfaceDescription> Surfaces(string text)
        {
            var surfaces = new List<SurfaceDescription>();
            With(text).ReadSurfaceDescriptions("a", surfaces);
            return surfaces;
        }
    }
}
