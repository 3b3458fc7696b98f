namespace Bridges.Bluetooth;

public enum AdapterScanState
{
    NotScanning = 0,
    TurningOnScanning = 1,
    Scanning = 2,
    BluetoothDisabled = 3,
    BluetoothUnavailable = 4,
}
