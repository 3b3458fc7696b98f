using Engine.Objects;

namespace Engine.Injection;

/// <summary>
/// Components that are used again and again. Those at rest stand switched off under an object of the pool's own.
/// </summary>
public class Pool<T> where T : Component
{
    private readonly SceneObject home;
    private readonly Func<SceneObject, T> make;
    private readonly int growth;
    private readonly Stack<T> free = new();

    /// <param name="first">How many are made at once.</param>
    /// <param name="growth">How many are made when all are in use.</param>
    /// <param name="make">Makes one under the given object; if it is left out, the component's template does.</param>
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

    /// <summary>Giving something back twice does no harm.</summary>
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
