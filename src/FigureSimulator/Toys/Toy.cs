using Engine.Time;

namespace FigureSimulator.Toys;

/// <summary>
/// A simulated Bluetooth toy, as a child handles it: switched on and off, carried near and away. What it says and
/// understands when connected are its <see cref="Services"/>.
/// </summary>
public abstract class Toy(string id, string name)
{
    public const float Nearest = 0.3f;

    /// <summary>The greatest distance at which a toy is heard, in metres.</summary>
    public const float Range = 12;

    private IToyRadio? module;
    private string name = name;
    private bool isOn;
    private float metres = 1;
    private int battery = 100;
    private int links;
    private Routine? goodbye;

    /// <summary>Raised when anything that can be seen of the toy has changed.</summary>
    public event Action? Changed;

    internal event Action? LinkEnded;
    internal event Action? WentDark;

    /// <summary>Its radio address.</summary>
    public string Id { get; } = id;

    public string Name
    {
        get => name;
        set => Set(ref name, value);
    }

    public bool IsOn => isOn;
    public bool IsConnected => module is not null;

    public float Metres
    {
        get => metres;
        set => Set(ref metres, Math.Clamp(value, Nearest, Range + 1));
    }

    /// <summary>In decibels, as the app's device measures it.</summary>
    public int Signal => (int)Math.Round(-55 - 25 * Math.Log10(metres));

    public int Battery
    {
        get => battery;
        set => Set(ref battery, Math.Clamp(value, 0, 100));
    }

    /// <summary>What it offers now; a restart can change it.</summary>
    public abstract IReadOnlyList<RadioService> Services { get; }

    /// <summary>The longest packet of the link, with its header.</summary>
    internal int Mtu => module?.MtuOf(this) ?? IToyRadio.SmallestMtu;

    public bool IsHeard => isOn && metres <= Range;

    /// <summary>Whether it still stores what it has received. The next packet reaches it only afterwards.</summary>
    public virtual bool IsWriting => false;

    public void SwitchOn()
    {
        if (!isOn) Set(ref isOn, true);
    }

    /// <summary>Switches the toy off by its button: it says goodbye first.</summary>
    public void SwitchOff()
    {
        if (!isOn || goodbye is { IsRunning: true }) return;
        if (IsConnected)
        {
            SayGoodbye();
            goodbye = Later.In(GoodbyeSeconds, GoDark);
        }
        else GoDark();
    }

    /// <summary>Switches the toy off without a goodbye, as when the battery falls out.</summary>
    public void Vanish() => GoDark();

    public abstract Advertisement Advertise();

    /// <summary>Seconds from the goodbye to the end of the connection.</summary>
    protected virtual double GoodbyeSeconds => 0.2;

    protected virtual void SayGoodbye() { }

    /// <summary>Ends the connection from the toy's side.</summary>
    protected void Disconnect() => module?.DropLink(this);

    /// <summary>Runs the action in some seconds, if this is still the same connection then.</summary>
    internal void InThisLink(double seconds, Action action)
    {
        var now = links;
        Later.In(seconds, () =>
        {
            if (links == now) action();
        });
    }

    protected void Restart(double secondsOff)
    {
        GoDark();
        Later.In(secondsOff, SwitchOn);
    }

    protected bool Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        Changed?.Invoke();
        return true;
    }

    protected void RaiseChanged() => Changed?.Invoke();

    internal void Notify(string service, string characteristic, byte[] data) => module?.Notify(this, service, characteristic, data);

    public void LinkUp(IToyRadio by)
    {
        module = by;
        foreach (var service in Services) service.LinkUp();
        Changed?.Invoke();
    }

    public void LinkDown()
    {
        module = null;
        links++;
        foreach (var service in Services) service.LinkDown();
        LinkEnded?.Invoke();
        Changed?.Invoke();
    }

    public void Receive(string service, string characteristic, byte[] data)
    {
        foreach (var offered in Services)
            if (offered.Uuid == service) offered.Receive(characteristic, data);
    }

    private void GoDark()
    {
        goodbye?.Stop();
        if (!isOn) return;
        module?.DropLink(this);
        Set(ref isOn, false);
        WentDark?.Invoke();
    }
}

/// <param name="Service">The service that tells what kind of device it is.</param>
public sealed record Advertisement(string? Name, string Service, byte[] ManufacturerData);

internal static class Later
{
    /// <summary>Runs the action in some seconds of app time, unless the routine is stopped.</summary>
    public static Routine In(double seconds, Action action)
    {
        return Routine.Start(Steps());

        System.Collections.IEnumerator Steps()
        {
            yield return Wait.Seconds(seconds);
            action();
        }
    }
}
