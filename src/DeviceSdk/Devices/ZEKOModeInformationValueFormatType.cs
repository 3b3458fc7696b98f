using DeviceSdk.Messages;

namespace DeviceSdk.Devices;

/// <summary>How the numbers of a mode's values are written; numbered like <see cref="ModeInformationValueFormatType"/>.</summary>
public enum ZEKOModeInformationValueFormatType
{
    ZEModeInformationValueFormatType8BIT = 0,
    ZEModeInformationValueFormatType16BIT = 1,
    ZEModeInformationValueFormatType32BIT = 2,
    ZEModeInformationValueFormatTypeFloat = 3,
}

public static class ModeInformationValueFormatTypeExtensions
{
    extension(ZEKOModeInformationValueFormatType type)
    {
        /// <summary>0 for an unknown type.</summary>
        public int ByteSize => type switch
        {
            ZEKOModeInformationValueFormatType.ZEModeInformationValueFormatType8BIT => 1,
            ZEKOModeInformationValueFormatType.ZEModeInformationValueFormatType16BIT => 2,
            ZEKOModeInformationValueFormatType.ZEModeInformationValueFormatType32BIT or
            ZEKOModeInformationValueFormatType.ZEModeInformationValueFormatTypeFloat => 4,
            _ => 0,
        };
    }
}
