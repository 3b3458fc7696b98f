using System.Buffers.Binary;
using AssetPacks;
using DeviceSdk.OverTheAir;
using FigureSimulator.Toys;
using static DeviceSdk.OverTheAir.OADDefines;

namespace FigureSimulator.Figures;

/// <summary>
/// Takes new firmware and asset packs: asks for one block after the other, and replaces the old version only when the whole
/// image has been checked. A transfer that ends before leaves the figure as it was.
/// </summary>
internal sealed partial class ImageReceiver(Figure figure) : RadioService(figure, OAD_SERVICE)
{
    private const int PacketHeader = 3, LargestImage = 8 << 20;
    private const int ChecksumOffset = 8, ChecksumBegins = 12;

    private readonly byte[] request = [TOAD_CONTROL_CMD_IMAGE_BLOCK_WRITE_CHAR_RESPONSE, 0, 0, 0, 0, 0];
    private Download? download;

    private Trouble Trouble => figure.Trouble;

    /// <summary>The last image that the figure has accepted and stored.</summary>
    public byte[]? Accepted { get; private set; }

    protected internal override void LinkDown() => Drop();

    protected internal override void Receive(string characteristic, byte[] data)
    {
        switch (characteristic)
        {
            case OAD_CONTROL_CHARACTERISTIC when data.Length > 0: Obey(data[0]); break;
            case OAD_IMAGE_NOTIFY_CHARACTERISTIC: Notify(OAD_IMAGE_NOTIFY_CHARACTERISTIC, [Consider(data)]); break;
            case OAD_IMAGE_BLOCK_REQUEST_CHARACTERISTIC when data.Length > sizeof(uint): download?.Take(data); break;
        }
    }

    private void Obey(byte command)
    {
        switch (command)
        {
            case TOAD_CONTROL_CMD_GET_DEVICE_TYPE_CMD: Answer(command, 0x26, 0x52, 0x00, figure.TypeByte); break;
            case TOAD_CONTROL_CMD_GET_BLOCK_SIZE: Answer(command, (byte)(figure.Mtu - PacketHeader), 0); break;
            case TOAD_CONTROL_CMD_START_OAD_PROCESS when download is { } wanted: wanted.Begin(); break;
            case TOAD_CONTROL_CMD_START_OAD_PROCESS: Ask(0, EOAD_STATUS_CODE_NOT_STARTED); break;
            case TOAD_CONTROL_CMD_ENABLE_OAD_IMAGE_CMD: Answer(command, Install()); break;
            case TOAD_CONTROL_CMD_CANCEL_OAD: Drop(); break;
        }
    }

    private void Answer(params byte[] data) => Notify(OAD_CONTROL_CHARACTERISTIC, data);

    private void Ask(uint block, byte status)
    {
        request[1] = status;
        BinaryPrimitives.WriteUInt32LittleEndian(request.AsSpan(2), block);
        Notify(OAD_CONTROL_CHARACTERISTIC, request);
    }

    /// <summary>Checks the extract of the header that comes before the image.</summary>
    private byte Consider(byte[] header)
    {
        Drop();
        if (header.Length != EOAD_IMAGE_IDENTIFY_PACKAGE_LEN || !header.AsSpan().StartsWith(OadUtils.MainHeader.OadImageIdBytes))
            return EOAD_STATUS_CODE_INVALID_FILE;
        var length = BinaryPrimitives.ReadUInt32LittleEndian(header.AsSpan(14));
        if (length > LargestImage) return EOAD_STATUS_CODE_IMAGE_TOO_BIG;
        if (length < OADImageHeader.Length || Trouble.Refuses == Refusal.Beforehand) return EOAD_STATUS_CODE_INCOMPATIBLE_FILE;
        var isForMe = header[12] == TOAD_IMAGE_TYPE_APP_STACK_MERGED || header[12] == figure.Kind.TovanId;
        if (!isForMe) return EOAD_STATUS_CODE_INCOMPATIBLE_IMAGE;
        download = new(this, (int)length, figure.Mtu - PacketHeader - sizeof(uint), isAssetPack: header[12] == figure.Kind.TovanId);
        return EOAD_STATUS_CODE_SUCCESS;
    }

    private byte Install()
    {
        if (download is not { IsChecked: true } whole) return EOAD_STATUS_CODE_DL_NOT_COMPLETE;
        Drop();
        if (Trouble.Refuses == Refusal.AtStart) return EOAD_STATUS_CODE_FLASH_ERR;
        Accepted = whole.Image;
        if (!whole.IsAssetPack) figure.RestartWith(FigureFirmware.VersionOf(whole.Image)!);
        else
        {
            var version = PackOrders.VersionOf(whole.Image)!.Value;
            figure.Versions = new(version, version, version, ExpectedEngine: FigureFirmware.GameEngine, figure.Versions.Engine);
        }
        return EOAD_STATUS_CODE_SUCCESS;
    }

    private byte Check(Download whole)
    {
        var image = whole.Image;
        // the checksum leaves them out
        if (!image.AsSpan().StartsWith(OadUtils.MainHeader.OadImageIdBytes)) return EOAD_STATUS_CODE_INVALID_FILE;
        if (BinaryPrimitives.ReadUInt32LittleEndian(image.AsSpan(ChecksumOffset)) != OadUtils.ComputeCRC(image, ChecksumBegins))
            return EOAD_STATUS_CODE_CRC_ERR;
        if (Trouble.Refuses == Refusal.Afterwards) return EOAD_STATUS_CODE_FLASH_ERR;
        if (whole.IsAssetPack && !PackOrders.IsTrusted(image)) return EOAD_STATUS_CODE_AUTH_FAIL;
        var canBeUsed = whole.IsAssetPack ? PackOrders.VersionOf(image) is not null : FigureFirmware.VersionOf(image) is not null;
        return canBeUsed ? EOAD_STATUS_CODE_DL_COMPLETE : EOAD_STATUS_CODE_INCOMPATIBLE_FILE;
    }

    private void Drop()
    {
        download?.End();
        download = null;
    }
}
