namespace Engine.Storage;

/// <summary>
/// One of the user's files with what stands in it. What could not be saved waits for the next save, and what was known is
/// written anew when the file turns out to be damaged. While the file is there but cannot be opened, the program goes on
/// with an empty content, and nothing is written; each <see cref="Change"/> is then made again in what the file holds.
/// </summary>
public abstract class KeptFile<T> where T : class, new()
{
    private readonly List<Action<T>> early = [];
    private T? content;
    private bool hasChanges;

    /// <summary>The file is there, but could not be opened yet.</summary>
    private bool isOutOfReach;

    /// <summary>Whoever comes first has the file read: a save before that would write an empty content over it.</summary>
    public T Content
    {
        get
        {
            if (!IsKnown) Load();
            return content!;
        }
    }

    /// <summary>False while the file is there but cannot be opened: nobody knows what is in it.</summary>
    public bool TryReach() => Content is not null && IsKnown;

    /// <summary>Whether the content is that of the file, or comes after it.</summary>
    protected bool IsKnown => content is not null && !isOutOfReach;

    /// <summary>Something should be in the file and is not.</summary>
    protected bool HasUnsaved { get; set; }

    protected abstract string Place { get; }

    /// <summary>A new content, or none if there is no file.</summary>
    protected abstract T? Read();
    protected abstract void Write(T content);

    /// <summary>Something could not be saved, and waits for <see cref="SaveWaiting"/>.</summary>
    protected virtual void HasMissed()
    {
    }

    /// <summary>What there is before there is a file.</summary>
    protected virtual T Begin() => new();

    /// <summary>Saves nothing. May be called again with another content.</summary>
    public void Change(Action<T> change)
    {
        change(Content);
        hasChanges = true;
        if (isOutOfReach) early.Add(change);
    }

    /// <summary>Saves if anything has changed since the last time; false if the file could not be written.</summary>
    public bool SaveChanges() => !(hasChanges || HasUnsaved) || Save();

    /// <summary>Tries again what could not be saved; false if it still cannot.</summary>
    public bool SaveWaiting() => !HasUnsaved || Save();

    /// <summary>False if the file could not be written.</summary>
    public bool Save()
    {
        var whole = Content;
        HasUnsaved = true;
        if (isOutOfReach || !TryWrite(whole))
        {
            HasMissed();
            return false;
        }
        hasChanges = HasUnsaved = false;
        return true;
    }

    /// <summary>Takes what the file holds; changes that nobody has saved are lost.</summary>
    public void Load()
    {
        // What should be in the file by now must not be lost with the rest.
        if (content is not null && HasUnsaved && !isOutOfReach && !Save()) return;
        T? found = null;
        try { found = content is null ? SafeFile.Patiently(Read) : Read(); }
        catch (Exception error) when (error is FileNotFoundException or DirectoryNotFoundException) { }
        catch (Exception error) when (SafeFile.IsOutOfReach(error))
        {
            if (content is not null) return;
            EngineLog.Warning($"{Place} cannot be opened: {error.Message}");
            (content, isOutOfReach) = (Begin(), true);
            return;
        }
        catch (Exception error)
        {
            SafeFile.SetAside(Place, error);
            HasUnsaved = content is not null;
        }
        if (isOutOfReach)
        {
            isOutOfReach = false;
            HasUnsaved |= early.Count > 0;
            found ??= Begin();
            foreach (var change in early) Time.Guard.Run(change, found);
            early.Clear();
        }
        if (found is not null) hasChanges = false;
        content = found ?? content ?? Begin();
        if (HasUnsaved) Save();
    }

    private bool TryWrite(T whole)
    {
        try
        {
            Write(whole);
            return true;
        }
        catch (Exception error) when (SafeFile.IsOutOfReach(error))
        {
            // The disk is full, perhaps. The child plays on, and the next save may succeed.
            EngineLog.Warning($"{Place} could not be saved: {error.Message}");
            return false;
        }
    }

    /// <summary>Goes on with another content instead of the file.</summary>
    protected void Replace(T next, Action delete)
    {
        early.Clear();
        (content, isOutOfReach, hasChanges, HasUnsaved) = (next, false, false, false);
        try { delete(); }
        catch (Exception error) when (SafeFile.IsOutOfReach(error)) { Save(); } // else the old one would be back some day
    }
}
