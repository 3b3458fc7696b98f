namespace App;

/// <summary>
/// Started when the program's window exists. All classes that implement this interface are found by type and need a
/// constructor without parameters. The link with which the program was started is available from the host.
/// </summary>
public interface IProgramStart
{
    void Start();
}
