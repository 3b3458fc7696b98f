namespace App.Data.UserData;

/// <summary>
/// One topic of what the app remembers of its user: what is kept of it, who hears of changes, and what the app may do with it.
/// A new topic is a new class here and nothing else. It is injected by its own type; what it keeps are the fields of an
/// <see cref="IKept"/> inside it, which stand in the user's file under their own names. If the cloud shall keep it too, it is
/// a <see cref="CloudStates.SyncedRoom{TCloud}"/>.
/// </summary>
public abstract class Room(UserStateFile file)
{
    /// <summary>To read only: what changes goes through <see cref="Change{T}"/>.</summary>
    protected T Get<T>() where T : class, IKept => file.Content.Get<T>();

    /// <summary>Saves nothing. While the file cannot be opened the change is made again later, so it says what is to be done, not what comes of it.</summary>
    protected void Change<T>(Action<T> change) where T : class, IKept => file.Change(store => change(store.Get<T>()));

    /// <summary>False if the file could not be written; everything is still there for the next save then.</summary>
    protected bool Save() => file.Save();
}

/// <summary>
/// What a room keeps: fields with their names in the file, in the order in which they first came into it. It needs a
/// constructor without parameters.
/// </summary>
public interface IKept
{
    /// <summary>Puts right what a file may hold, but no room.</summary>
    void Mend()
    {
    }

    /// <summary>Called on a new one: there was no file yet, or a grown-up has reset all progress.</summary>
    void BeginAgain()
    {
    }
}
