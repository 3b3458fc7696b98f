using App.Utility;

namespace App.Data.CloudStates;

/// <summary>The later of two times, usually this device's and the cloud's. If both are equal, the first one is used.</summary>
internal readonly struct LaterTime(DateTime? first, DateTime? second)
{
    public LaterTime(DateTime? local, string remote) : this(local, DateTimeUtility.StringToNullableDate(remote))
    {
    }

    public LaterTime(string remote, DateTime? local) : this(DateTimeUtility.StringToNullableDate(remote), local)
    {
    }

    public bool IsSecond { get; } = second is not null && !(second <= first);
    public DateTime? Time => IsSecond ? second : first;
}
