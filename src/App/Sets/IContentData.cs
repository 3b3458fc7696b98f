namespace App.Sets;

/// <summary>Anything that is identified by a number: sets, lessons, exercises, creations, posts.</summary>
public interface IContentData
{
    int GetUID();
}
