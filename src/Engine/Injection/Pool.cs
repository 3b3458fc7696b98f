using Engine.Objects;

namespace Engine.Injection;

/// <summary>Components that are reused. Unused ones are kept switched off, under an object of the pool's own.</summary>
public class Pool<T> where T : Component
{
    private readonly SceneObject home;
    private readonly Func<SceneObject, T> make;
    private readonly int growth;
    private readonly Stack<T> free = new();

    /// <param name="first">The number of components made at the start.</param>
    /// <param name="growth">The number of components made when all are in use.</param>
    /// <param name="make">Makes a component under the given object; if null, the component's template is copied.</param>
    public Pool(string homeName, int first, int growth = 1, Func<SceneObject, T>? make = null)
    {
        home = new SceneObject(homeName);
        this.growth = Math.Max(growth, 1);
        this.make = make ?? Templates.Copy<T>;
        Grow(first);
    }

    public T Take()
    {
        while (true)
        {
            if (free.Count == 0) Grow(growth);
            var item = free.Pop();
            if (!item.Exists()) continue;
            item.Object.Active = true;
            return item;
        }
    }

    /// <summary>Returns a component to the pool. Returning it twice does no harm.</summary>
    public void Return(T item)
    {
        if (!item.Exists() || free.Contains(item)) return;
        item.Object.Active = false;
        item.Object.MoveUnder(home);
        free.Push(item);
    }

    private void Grow(int count)
    {
        for (var i = 0; i < count; i++) Return(make(home));
    }
}
