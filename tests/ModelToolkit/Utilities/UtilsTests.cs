using System.Numerics;
using Engine.Maths;
using ModelToolkit.Utilities;

namespace ModelToolkit.Tests.Utilities;

public sealed class UtilsTests
{
    [Fact]
    public void Numbers_are_written_so_that_they_read_back_in_every_country()
    {
        Assert.Equal("1.5 2 0.25 1234.5 100 0 -3",
            string.Join(" ", new[] { 1.5f, 2, 0.25f, 1234.5f, 100, 0, -3 }.Select(Utils.TrunkFloat)));
        Assert.Equal(("1,2.5,0", "1.00000,2.50000,0.00000"),
            (Utils.Vector3ToString(new(1, 2.5f, 0), true), Utils.Vector3ToString(new(1, 2.5f, 0), false)));
        Assert.Equal(new Vector3(1234.5f, -2, 0), Utils.ReadVector3(Utils.Vector3ToString(new(1234.5f, -2, 0), false)));
        Assert.Equal([1, 2.5f], Utils.StringToFloatArray(Utils.FloatArrayToString([1, 2.5f])));
        Assert.Equal((Vector3.Zero, Vector2.Zero, ""),
            (Utils.ReadVector3("1,2"), Utils.ReadVector2("1,2,3"), Utils.IntArrayToString(null)));
        Assert.ThrowsAny<FormatException>(() => Utils.StringToFloatArray("1,,2"));
    }

    [Theory]
    [InlineData("a/", "/b", "a/b")]
    [InlineData("a\\", "\\b", "a/b")]
    [InlineData("", "b", "b")]
    [InlineData("a", "", "a")]
    public void Addresses_are_joined_with_one_slash(string first, string second, string joined) =>
        Assert.Equal(joined, Utils.UrlCombine(first, second));

    [Fact]
    public void Segments_texts_and_lists_are_taken_as_they_come()
    {
        Assert.Equal(("base/a/b/c", "u", null),
            (Utils.JoinUriSegments("base/a/", "/b/", "c"), Utils.JoinUriSegments("u"), Utils.JoinUriSegments(" ", "a")));
        Assert.Equal((true, false, false),
            (Utils.ConvertStringToBool("TRUE"), Utils.ConvertStringToBool("yes"), Utils.ConvertStringToBool(null)));
        Assert.Equal((DayOfWeek.Friday, DayOfWeek.Sunday),
            (Utils.TryParseEnum<DayOfWeek>("friday"), Utils.TryParseEnum<DayOfWeek>("someday")));
        Assert.Equal("""{"a":"1","b":"2"}""", Utils.PackDictionaryToString(Utils.PackToDictionary(["a", "b"], ["1", "2"])));
        Assert.Empty(Utils.PackToDictionary(["a"], []));
        Assert.True(Utils.AreListsEqual<int>(null, null) && Utils.AreListsEqual<int>([1, 2], [1, 2]));
        Assert.False(Utils.AreListsEqual<int>(null, []) || Utils.AreListsEqual<int>([1, 2], [2, 1]));
    }

    [Fact]
    public void Offline_files_stay_in_their_folder() =>
        Assert.Throws<ArgumentException>(() => Utils.LoadFileBytes("../../preferences.json"));

    [Fact]
    public void Xml_is_written_for_people_without_a_mark_before_it()
    {
        string Written(bool declared)
        {
            var stream = new MemoryStream();
            using (var writer = Utils.CreateXmlWriter(stream, declared))
            {
                writer.WriteStartElement("a");
                writer.WriteElementString("b", "1\r2");
                writer.WriteEndElement();
            }
            return System.Text.Encoding.UTF8.GetString(stream.ToArray()).ReplaceLineEndings("\n");
        }
        Assert.Equal("<a>\n\t<b>1&#xD;2</b>\n</a>", Written(false));
        Assert.Equal("""<?xml version="1.0" encoding="utf-8" standalone="no"?>""" + "\n" + Written(false), Written(true));
    }

    [Fact]
    public void Vectors_are_placed_compared_and_scaled()
    {
        Assert.True(Near.Equal(new Vector3(0, 0, 10), Utils.CalculatePosition(0, 0, 10, Vector3.Zero)));
        Assert.InRange((Utils.CalculatePosition(90, 0, 10, Vector3.One) - new Vector3(1, 11, 1)).Length(), 0, 1e-5f);
        Assert.False(Utils.ApproxVectors(Vector3.Zero, Vector3.Zero, 0.5f, 1));
        Assert.True(Utils.ApproxVectors(new(1, 0, 0), new(1, 0.1f, 0), 0.9f, 0.1f));
        Assert.Equal((true, false), (Utils.ApproxVectorsMagnitudePercent(new(10, 0, 0), new(10.5f, 0, 0), 0.05f),
            Utils.ApproxVectorsMagnitudePercent(new(10, 0, 0), new(10.5f, 0, 0), 0.04f)));
        Assert.Equal(150, Utils.Remap(15, 0, 10, 0, 100));

        var quarter = Utils.RotationQuarternion(Turn.About(Vector3.UnitZ, 90));
        Assert.Equal((1, -1), (MathF.Round(quarter.M12, 5), MathF.Round(quarter.M21, 5)));
        Assert.Equal(Matrix4x4.Identity, Utils.MatrixLerp(Matrix4x4.Identity, quarter, -1));
        Assert.Equal(quarter, Utils.MatrixLerp(Matrix4x4.Identity, quarter, 2));
    }
}
