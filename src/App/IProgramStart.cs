namespace App;

/// <summary>
/// What the window opens once it stands. The program has one class that implements it, found by type; the link with
/// which it was started is at the host.
/// </summary>
public interface IProgramStart
{
    void Start();
}
