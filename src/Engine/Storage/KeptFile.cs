namespace Engine.Storage;

/// <summary>
/// One of the user's files, with its content in memory. If saving fails, the next save tries again, and if the file turns out to be
/// damaged, it is rewritten from memory, or at the start from the copy that each save leaves beside it. If it exists but cannot be opened
/// for the first time, the program ends: an empty content would replace what is in it.
/// </summary>
public abstract class KeptFile<T> where T : class, new()
{
    private T? content;
    private bool hasChanges;

    /// <summary>Where the present file is copied before it is overwritten; null if it is not.</summary>
    private string? otherPlace;

    /// <summary>The content. The first access reads the file: saving before that would overwrite it with an empty content.</summary>
    public T Content
    {
        get
        {
            if (!IsKnown) Load();
            return content!;
        }
    }

    /// <summary>Whether the content has been read from the file, or replaces it.</summary>
    protected bool IsKnown => content is not null;

    /// <summary>Whether a save has failed, so that the file is outdated.</summary>
    protected bool HasUnsaved { get; set; }

    protected abstract string Place { get; }

    /// <summary>Reads the content from the file; null if there is no file.</summary>
    protected abstract T? Read();
    protected abstract void Write(T content);

    /// <summary>
    /// Whether the file can be read, but has names that the program does not know, in contrast to its copy. Their values would silently get
    /// lost.
    /// </summary>
    protected virtual bool HasDamagedNames(string file, string copy) => false;

    /// <summary>Called when a save has failed and must be repeated with <see cref="SaveWaiting"/>.</summary>
    protected virtual void HasMissed()
    {
    }

    /// <summary>
    /// Keeps a copy of the file as it is now, because a newer program has written it with values that this one may not know. Called by
    /// <see cref="Read"/>; the copy is made before the next save.
    /// </summary>
    protected void KeepVersion(int version) => otherPlace = $"{Place}.version{version}";

    /// <summary>Returns what is left of a damaged file that has no copy either; null for nothing.</summary>
    protected virtual T? Salvage(byte[] damaged) => null;

    /// <summary>Makes the initial content for a missing file.</summary>
    protected virtual T Begin() => new();

    /// <summary>Changes the content without saving it.</summary>
    public void Change(Action<T> change)
    {
        change(Content);
        hasChanges = true;
    }

    /// <summary>Saves if anything has changed since the last save; false if the file could not be written.</summary>
    public bool SaveChanges() => !(hasChanges || HasUnsaved) || Save();

    /// <summary>Repeats a save that has failed; false if it fails again.</summary>
    public bool SaveWaiting() => !HasUnsaved || Save();

    /// <summary>Saves the content; false if the file could not be written.</summary>
    public bool Save()
    {
        var whole = Content;
        HasUnsaved = true;
        if (!TryWrite(whole))
        {
            HasMissed();
            return false;
        }
        hasChanges = HasUnsaved = false;
        return true;
    }

    /// <summary>Reads the file again; unsaved changes are lost.</summary>
    public void Load()
    {
        // Changes whose save has failed must not be lost: they are saved first.
        if (content is not null && HasUnsaved && !Save()) return;
        T? found;
        try { found = Find(); }
        catch (Exception error) when (SafeFile.IsOutOfReach(error))
        {
            if (content is not null) return;
            var end = new HeldFileException(Place, error);
            Time.Loop.Fail(end);
            throw end;
        }
        if (found is not null) hasChanges = false;
        content = found ?? content ?? Begin();
        if (HasUnsaved) Save();
    }

    /// <summary>Reads the file; if it is damaged, what is in memory counts, or else its copy, or else what is left of it.</summary>
    private T? Find()
    {
        if (FindDamage(out var found) is not { } damage) return found;
        if (IsKnown)
        {
            SafeFile.SetAside(Place, damage);
            HasUnsaved = true;
            return null;
        }
        if (SafeFile.TryRestore(Place, damage, out var damaged) && FindDamage(out found) is { } another) SafeFile.SetAside(Place, another);
        if (found is null) Time.Guard.Run(() => found = Salvage(File.Exists(damaged) ? File.ReadAllBytes(damaged) : []));
        HasUnsaved |= found is not null;
        return found;
    }

    /// <summary>Reads the file and returns why it cannot be read; null if it can, or is missing.</summary>
    private Exception? FindDamage(out T? found)
    {
        found = null;
        if (Directory.Exists(Place)) return new IOException("It is a folder.");
        try
        {
            found = content is null ? SafeFile.Patiently(Read) : Read();
            if (found is null || IsKnown || !HasDamagedNames()) return null;
            found = null;
            return new InvalidDataException("A name is damaged.");
        }
        catch (Exception error) when (SafeFile.IsMissing(error)) { }
        catch (Exception error) when (!SafeFile.IsOutOfReach(error) || SafeFile.IsBroken(error)) { return error; }
        return null;
    }

    private bool HasDamagedNames()
    {
        var copy = SafeFile.CopyOf(Place);
        try
        {
            return File.Exists(copy) && File.ReadAllText(Place) is var file && SafeFile.Patiently(() => File.ReadAllText(copy)) is var other
                && file != other && HasDamagedNames(file, other);
        }
        catch (Exception error) when (SafeFile.IsOutOfReach(error)) { return false; } // whatever the copy has, the file can be read
    }

    private bool TryWrite(T whole)
    {
        try
        {
            if (otherPlace is not null && File.Exists(Place)) SafeFile.Write(otherPlace, File.ReadAllBytes(Place));
            Write(whole);
            otherPlace = null;
            SafeFile.KeepCopy(Place);
            return true;
        }
        catch (Exception error) when (SafeFile.IsOutOfReach(error))
        {
            // The disk may be full. The program continues, and the next save may succeed.
            EngineLog.Warning($"{Place} could not be saved: {error.Message}");
            return false;
        }
    }

    /// <summary>Replaces the content and deletes the file and its copy.</summary>
    protected void Replace(T next, Action delete)
    {
        content = next;
        hasChanges = false;
        HasUnsaved = false;
        try
        {
            delete();
            File.Delete(SafeFile.CopyOf(Place));
        }
        catch (Exception error) when (SafeFile.IsOutOfReach(error)) { Save(); } // or the old content would come back
    }
}
