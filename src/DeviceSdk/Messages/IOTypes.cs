using static DeviceSdk.Messages.IOType;

namespace DeviceSdk.Messages;

public static class IOTypes
{
    public static readonly IReadOnlyList<IOType> PercentageSetableLights = [ZEIOTypeLight, ZEIOTypeMekronDistanceSensor];
    public static readonly IReadOnlyList<IOType> ColorSensors =
    [
        ZEIOTypeVisionSensor, ZEIOTypeBulmoTrainColorSensor, ZEIOTypeBrinoColorSensor,
    ];
    public static readonly IReadOnlyList<IOType> AbsolutePositionMotors =
    [
        ZEIOTypeMekronAngularMotorS, ZEIOTypeMekronAngularMotorM, ZEIOTypeMekronAngularMotorL, ZEIOTypeMekronGreyAngularMotorM,
        ZEIOTypeMekronGreyAngularMotorL, ZEIOTypeMekronMotorL, ZEIOTypeMekronMotorXL,
    ];
    public static readonly IReadOnlyList<IOType> TachoMotors =
    [
        ZEIOTypeMotorWithTacho, ZEIOTypeInternalMotorWithTacho, ZEIOTypeMekronAngularMotorS, ZEIOTypeMekronAngularMotorM,
        ZEIOTypeMekronAngularMotorL, ZEIOTypeMekronGreyAngularMotorM, ZEIOTypeMekronGreyAngularMotorL, ZEIOTypeMekronMotorL,
        ZEIOTypeMekronMotorXL,
    ];
    public static readonly IReadOnlyList<IOType> PowerOnlyMotors = [ZEIOTypeMotor, ZEIOTypeTrainMotor, ZEIOTypeBTMotor];
    public static readonly IReadOnlyList<IOType> ExternalSensors =
    [
        ZEIOTypeMotionSensor, ZEIOTypeVisionSensor, ZEIOTypeMoveSensor,
    ];
    public static readonly IReadOnlyList<IOType> RGBLights = [ZEIOTypeRGBLight];
    public static readonly IReadOnlyList<IOType> LEDMatrices = [ZEIOTypeLEDMatrix];
    public static readonly IReadOnlyList<IOType> MOSKServices =
    [
        ZEIOTypeMOSKGameEngine, ZEIOTypeMOSKGesture, ZEIOTypeMOSKDisplay, ZEIOTypeMOSKOutfit, ZEIOTypeMOSKTag,
        ZEIOTypeMOSKFriendship,
    ];
    public static readonly IReadOnlyList<IOType> All =
    [
        ZEIOTypeGeneric, ZEIOTypeMotor, ZEIOTypeTrainMotor, ZEIOTypeLight, ZEIOTypeVoltage, ZEIOTypeCurrent, ZEIOTypePiezoTone,
        ZEIOTypeRGBLight, ZEIOTypeLEDMatrix, ZEIOTypeTiltSensor, ZEIOTypeMotionSensor, ZEIOTypeVisionSensor,
        ZEIOTypeMotorWithTacho, ZEIOTypeInternalMotorWithTacho, ZEIOTypeInternalTiltSensorThreeAxis, ZEIOTypeBTMotor,
        ZEIOTypeSoundPlayer, ZEIOTypeBulmoTrainColorSensor, ZEIOTypeMoveSensor, ZEIOTypeMekronMotorL, ZEIOTypeMekronMotorXL,
        ZEIOTypeMekronAngularMotorM, ZEIOTypeMekronAngularMotorL, ZEIOTypeMekronGreyAngularMotorM,
        ZEIOTypeMekronGreyAngularMotorL, ZEIOTypeMekronAngularMotorS, ZEIOTypeMekron3AxisAccelerometer,
        ZEIOTypeMekron3AxisGyroSensor, ZEIOTypeMekron3AxisOrientationSensor, ZEIOTypeMekronTemperatureSensor,
        ZEIOTypeMekronForceSensor, ZEIOTypeMekronColorSensor, ZEIOTypeMekronDistanceSensor, ZEIOTypeRemoteControlButtonSensor,
        ZEIOTypeMOSKGameEngine, ZEIOTypeMOSKGesture, ZEIOTypeMOSKDisplay, ZEIOTypeMOSKOutfit, ZEIOTypeMOSKTag,
        ZEIOTypeMOSKFriendship,
    ];
    public static readonly IReadOnlyList<IOType> AllMotors = [.. TachoMotors, .. PowerOnlyMotors];
    public static readonly IReadOnlyList<IOType> HasUARTConnection = [.. TachoMotors, .. ExternalSensors];
    public static readonly IReadOnlyList<IOType> AllEvenUnknown = [.. Enumerable.Range(0, 256).Select(code => (IOType)code)];
}
