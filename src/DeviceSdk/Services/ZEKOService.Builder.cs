using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Services;

public partial class ZEKOService
{
    /// <summary>Collects what the interrogation of a port learns, and knows which service belongs to which IO.</summary>
    public sealed class Builder(AbstractZEKODevice device, ZEKOConnectInfo connectInfo)
    {
        private static readonly ILog log = LogManager.GetLogger<Builder>();

        private ZEKOModeInformation[] modes = [];

        internal AbstractZEKODevice Device => device;
        internal ZEKOConnectInfo ConnectInfo => connectInfo;
        internal ZEKOAttachedIOModeInformation ModeInformation
        {
            get => field with { AttachedIOModeInformation = modes };
            private set;
        } = new();

        public void SetCoarseModeInfo(int modeCount, int[] inputModes, int[] outputModes)
        {
            ModeInformation = ModeInformation with { ModeCount = modeCount, InputModes = inputModes, OutputModes = outputModes };
            modes = [.. Enumerable.Range(0, modeCount).Select(number => new ZEKOModeInformation { Number = number })];
        }

        public void SetAllowedModeCombinations(int[][] combinations, uint[] masks) =>
            ModeInformation = ModeInformation with { AllowedModeCombinations = combinations, AllowedModeCombinationMasks = masks };

        public void SetModeInfo(int mode, ZEKOModeInformation information) => modes[mode] = information;

        public ZEKOService Build()
        {
            ZEKOService service = connectInfo.Type switch
            {
                IOType.ZEIOTypeMotor or IOType.ZEIOTypeTrainMotor or IOType.ZEIOTypeBTMotor => new ZEKOMotor(this),
                IOType.ZEIOTypeMotorWithTacho or IOType.ZEIOTypeInternalMotorWithTacho
                    => connectInfo.VirtualConnection ? new ZEKODualMotorWithTacho(this) : new ZEKOSingleMotorWithTacho(this),
                IOType.ZEIOTypeMekronMotorL or IOType.ZEIOTypeMekronMotorXL or
                IOType.ZEIOTypeMekronAngularMotorS or IOType.ZEIOTypeMekronAngularMotorM or IOType.ZEIOTypeMekronAngularMotorL or
                IOType.ZEIOTypeMekronGreyAngularMotorM or IOType.ZEIOTypeMekronGreyAngularMotorL
                    => connectInfo.VirtualConnection ? new ZEKODualMekronMotor(this) : new ZEKOSingleMekronMotor(this),

                IOType.ZEIOTypeTiltSensor => new ZEKOTiltSensor(this),
                IOType.ZEIOTypeInternalTiltSensorThreeAxis => new ZEKOTiltSensorThreeAxis(this),
                IOType.ZEIOTypeMotionSensor => new ZEKOMotionSensor(this),
                IOType.ZEIOTypeVisionSensor => new ZEKOVisionSensor(this),
                IOType.ZEIOTypeBulmoTrainColorSensor => new ZEKOColorSensor(this),
                IOType.ZEIOTypeMoveSensor => new ZEKOMoveSensor(this),
                IOType.ZEIOTypeVoltage => new ZEKOVoltageSensor(this),
                IOType.ZEIOTypeCurrent => new ZEKOCurrentSensor(this),
                IOType.ZEIOTypeRemoteControlButtonSensor => new ZEKOButtonSensor(this),
                IOType.ZEIOTypeMekronThreeAxisGestureSensor => new ZEKOMekron3AxisGestureSensor(this),
                IOType.ZEIOTypeMekron3AxisAccelerometer => new ZEKOMekron3AxisAccelerationSensor(this),
                IOType.ZEIOTypeMekron3AxisGyroSensor => new ZEKOMekron3AxisGyroSensor(this),
                IOType.ZEIOTypeMekron3AxisOrientationSensor => new ZEKOMekron3AxisOrientationSensor(this),
                IOType.ZEIOTypeMekronTemperatureSensor => new ZEKOMekronTemperatureSensor(this),
                IOType.ZEIOTypeMekronColorSensor => new ZEKOMekronColorSensor(this),
                IOType.ZEIOTypeMekronDistanceSensor => new ZEKOMekronDistanceSensor(this),
                IOType.ZEIOTypeMekronForceSensor => new ZEKOMekronForceSensor(this),

                IOType.ZEIOTypeLight => new ZEKOSingleColorLight(this),
                IOType.ZEIOTypeRGBLight => new ZEKORGBLight(this),
                IOType.ZEIOTypeChargingLight => new ZEKOChargingLight(this),
                IOType.ZEIOTypeLEDMatrix => new ZEKOLEDMatrix(this),
                IOType.ZEIOTypePiezoTone => new ZEKOPiezoTonePlayer(this),
                IOType.ZEIOTypeSoundPlayer => new ZEKOSoundPlayer(this),

                IOType.ZEIOTypeQuarnVM => new ZEKOQuarnVM(this),
                IOType.ZEIOTypeMOSKGameEngine => new ZEKOMOSKGameEngine(this),
                IOType.ZEIOTypeMOSKFriendship => new ZEKOMOSKFriendship(this),
                _ => new ZEKOService(this),
            };
            log.Debug($"Did create service: {connectInfo.Type}    service: {service.GetType().Name}");
            return service;
        }
    }
}
