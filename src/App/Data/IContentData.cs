namespace App.Data;

/// <summary>Anything with a number of its own: sets, lessons, exercises, creations, posts.</summary>
public interface IContentData
{
    int GetUID();
}
