using DeviceSdk.OverTheAir;

namespace DeviceSdk.Tests.OverTheAir;

public sealed class OADImageReaderTests
{
    private static readonly byte[] header =
    [
        .. "CC26x2R1"u8, 0x78, 0x56, 0x34, 0x12, 3, 1, 0xFE, 0xFF, 0xFF, 0x03, 0x01, 0x0A, 0xFF, 0xFF, 0xFF, 0xFF, 0x58, 0x02, 0, 0,
        0x90, 0, 0, 0, 0x10, 0x20, 0x30, 0x40, 0x57, 0x02, 0, 0, 44, 0, 0xFF, 0xFF,
    ];

    private static byte[] Segment(byte type, int length, int announced) =>
        [type, 0xFE, 0xFF, 0xFF, .. BitConverter.GetBytes(announced), .. new byte[length - 8]];

    private static byte[] Boundary => Segment(0, 24, 24);
    private static byte[] Security => Segment(3, 85, 85);
    private static byte[] Contiguous => Segment(1, 50, 50);

    public static TheoryData<string, byte[], bool, int> Images => new()
    {
        { "whole", [.. header, .. Boundary, .. Security, .. Contiguous], true, 3 },
        { "too short for a segment", [.. header, 1, 2, 3, 4, 5, 6, 7], false, 0 },
        { "unknown segment", [.. header, .. Segment(2, 8, 999), .. Contiguous], true, 1 },
        { "a few bytes too many", [.. header, .. Contiguous, 1, 2, 3], true, 1 },
        { "boundary too long", [.. header, .. Segment(0, 20, 24)], false, 0 },
        { "image too long", [.. header, .. Boundary, .. Segment(1, 50, 51)], false, 1 },
        { "length that reads as negative", [.. header, .. Segment(1, 50, -1)], false, 0 },
        { "segment without an end", [.. header, .. Segment(3, 50, 0)], false, 0 },
    };

    [Theory]
    [MemberData(nameof(Images))]
    public void Segments_must_fit_into_the_image(string image, byte[] bytes, bool isValid, int sections)
    {
        _ = image;
        var reader = new OADImageReader(bytes);
        Assert.Equal((sections, isValid), (reader.GetSections().Length, reader.ValidateImage()));
        Assert.Null(reader.GetSection(sections));
        Assert.Same(bytes, reader.GetRAWData());
    }

    [Fact]
    public void An_image_can_be_read_by_people()
    {
        var signed = Security;
        signed[8] = 1; // kind of signature
        signed[9] = 5; // time
        signed[13] = 12; // signer
        var reader = new OADImageReader([.. header, .. signed, .. Contiguous]);
        Assert.Equal("CC26x2R1", reader.GetCircuitString());
        var text = reader.ToString();
        Assert.StartsWith("Image info:\nImage identification: CC26x2R1\nImage CRC32: 0x12345678\nImage BIM Version: 3\n", text);
        Assert.Contains("Image Wireless Standard:  [Bluetooth Low Energy]\n", text);
        Assert.Contains("  - Image Copy Status: Default status, no action needed\n", text);
        Assert.Contains("  - Image Type: Application (0x01)\n  - Image Number: 0A\n", text);
        Assert.Contains("Image Length: 600(0x00000258) Bytes\n", text);
        Assert.Contains("Image Software Version: App:04.03 Stack: 02.01\n", text);
        Assert.Contains(
            "Security Version: 1 ECDSA P-256 Signature\nTime-stamp: 5 (0x00000005)\nSign Payload: \n" +
            "Signer Information : 12,00,00,00,00,00,00,00\n",
            reader.GetSections()[0].ToString());
        Assert.StartsWith("Segment type: Contiguous information (0x01)\n", reader.GetSection(1)!.ToString());
    }
}
