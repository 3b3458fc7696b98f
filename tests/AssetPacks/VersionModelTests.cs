namespace AssetPacks.Tests;

public sealed class VersionModelTests
{
    [Theory]
    [InlineData(0x12345678u, "1.2.52.22136")]
    [InlineData(0xF0000001u, "15.0.0.1")]
    public void Versions_fit_into_a_word(uint packed, string text)
    {
        Assert.Equal(text, VersionModel.FromUInt32(packed).ToString());
        Assert.Equal(packed, VersionModel.FromUInt32(packed).ToUInt32());
    }

    [Fact]
    public void Versions_are_compared_part_by_part()
    {
        VersionModel[] ordered = [new(0, 9, 9, 9), new(1, 0, 0, 5), new(1, 0, 1, 0), new(1, 2, 0, 0)];
        for (var i = 1; i < ordered.Length; i++) Assert.True(ordered[i] > ordered[i - 1] && ordered[i - 1] <= ordered[i]);
        Assert.Equal(new VersionModel(1, 0, 0, 0).ToUInt32(), new VersionModel(1, 16, 0, 0).ToUInt32());
        VersionModel? none = null;
        Assert.True(none < ordered[0] && ordered[0] < none && !(ordered[0] > none));
    }
}
