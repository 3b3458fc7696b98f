namespace App.Data.UserData;

/// <summary>
/// One topic of the user's saved data, with its events and operations. To add a topic, only a new subclass is needed. It is
/// injected by its own type; its saved data are the fields of a nested <see cref="IKept"/>, which are written to the user's
/// file under their own names. Data that is also stored in the cloud derives from
/// <see cref="CloudStates.SyncedRoom{TCloud}"/>. May only be called on the main thread. Methods save only if their description says so;
/// otherwise the caller does, with <see cref="Save"/>.
/// </summary>
public abstract class Room(UserStateFile file)
{
    /// <summary>Returns the data for reading only; changes are made with <see cref="Change{T}"/>.</summary>
    protected T Get<T>() where T : class, IKept => file.Content.Get<T>();

    /// <summary>Changes the data, but does not save.</summary>
    protected void Change<T>(Action<T> change) where T : class, IKept => file.Change(store => change(store.Get<T>()));

    /// <summary>
    /// Saves all rooms, as they are one file. Returns false if it could not be written; the changes are then kept for the next save.
    /// </summary>
    public bool Save() => file.Save();
}

/// <summary>
/// The saved data of a room: fields with their names in the file, in the order in which they were first added to it.
/// Implementations need a constructor without parameters.
/// </summary>
public interface IKept
{
    /// <summary>Corrects invalid values that a file may contain.</summary>
    void Mend()
    {
    }

    /// <summary>Called on new data, when there was no file yet or a grown-up has reset all progress.</summary>
    void BeginAgain()
    {
    }

    /// <summary>
    /// Called on the new data after a reset, to take over what the reset does not concern. Returns false if there is nothing.
    /// </summary>
    bool TakeOver(IKept before) => false;
}
