using DeviceSdk.Messages;

namespace DeviceSdk.Tests.Messages;

public class RevisionTests
{
    [Theory]
    [InlineData("30 00 00 10", "1.0.00.0030")]
    [InlineData("34 12 05 21", "2.1.05.1234")]
    [InlineData("99 00", "0.0.00.0099")]
    [InlineData("99", "0.0.00.0000")]
    public void Bytes_hold_decimal_digits(string bytes, string text)
    {
        var revision = ZEKORevision.parse(Hex.Bytes(bytes));
        Assert.Equal(text, revision.ToString());
        if (bytes.Length == 11) Assert.Equal(bytes, Hex.Text(revision.unparse()));
    }

    [Fact]
    public void Digits_beyond_nine_are_refused_and_long_builds_cut()
    {
        Assert.Throws<FormatException>(() => ZEKORevision.parse([0x0A, 0, 0, 0x10]));
        Assert.Equal("45 23 00 10", Hex.Text(new ZEKORevision(1, 0, 0, 12345).unparse()));
    }

    [Fact]
    public void Order_ignores_the_build_but_the_operators_do_not()
    {
        ZEKORevision older = new("1.0.0.29"), newer = new("1.0.0.30");
        Assert.Equal(0, older.CompareTo(newer));
        Assert.False(older >= newer);
        Assert.True(older <= newer);
        Assert.Equal(-1, newer.CompareTo(new("1.0.1.0")));
        Assert.Equal(0, newer.Compare(ZEKORevisionLevel.Minor, new("1.0.9.0")));
        Assert.Equal(1, new ZEKORevision("10.0.0.0").CompareTo(new("9.9.9.9")));
        Assert.True(older >= null);
        Assert.False(older <= null);
    }

    [Fact]
    public void Texts_decide_on_equality()
    {
        ZEKORevision written = new("1.2.3.4"), numbers = new(1, 2, 3, 4);
        Assert.NotEqual(written, numbers);
        Assert.Equal(0, written.Compare(ZEKORevisionLevel.BuildNumber, numbers));
        Assert.True(new ZEKORevision("").IsEmptyRevision);
        Assert.Equal("RevisionString '1.2.3' does not have valid format",
            Assert.Throws<FormatException>(() => new ZEKORevision("1.2.3")).Message);
        Assert.Equal((1, 2, 0, 0), Numbers(new("1.2.x.4")));

        static (int, int, int, int) Numbers(ZEKORevision of) => (of.MajorVersion, of.MinorVersion, of.BugFixVersion, of.BuildNumber);
    }
}
