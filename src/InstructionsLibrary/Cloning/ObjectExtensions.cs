/*
 * Copies an object graph by reflection. Copy makes an empty or shallow copy of each object,
 * records it and pushes the work of filling it on a stack; CopyGraph runs that stack until it is
 * empty and then enters the keys of maps and the items of sets. A recipe for each type, worked out
 * once, tells which fields to replace, whether the object is shared and whether a collection must
 * be rebuilt. A copier serves one graph, since its record of copies and its room belong to that
 * run.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Reflection;
using Engine;

namespace InstructionsLibrary.Cloning;

public static class ObjectExtensions
{
    /// <summary>Copies all that can be reached from the source. Shared objects stay shared and cycles stay cycles;
    /// texts and never-clone objects are taken over, callbacks are left out.</summary>
    [return: NotNullIfNotNull(nameof(source))]
    public static T DeepClone<T>(this T source) => (T)new Copier([], long.MaxValue).CopyGraph(source)!;

    /// <param name="outside">Objects that the copy refers to as the source does.</param>
    /// <param name="room">How many objects and places in lists may still be made; a copy that needs more is an error.</param>
    internal static T DeepClone<T>(this T source, IEnumerable<object> outside, ref long room) where T : notnull
    {
        // What is left of the room goes back to the caller, so that several copies in a row draw
        // on one budget.
        var copier = new Copier(outside, room);
        var copy = (T)copier.CopyGraph(source)!;
        room = copier.Room;
        return copy;
    }

    /// <summary>Objects are made at once and filled from a stack of open work, so that long chains need no deep calls.</summary>
    private sealed class Copier(IEnumerable<object> outside, long room)
    {
        /// <summary>
        /// MemberwiseClone is protected, so it is bound as an open delegate whose first argument is
        /// the object to copy.
        /// </summary>
        private static readonly Func<object, object> ShallowCopy =
            typeof(object).GetMethod("MemberwiseClone", BindingFlags.Instance | BindingFlags.NonPublic)!
                .CreateDelegate<Func<object, object>>();

        [OutlivesRun("types do not change")]
        private static readonly ConcurrentDictionary<Type, Recipe> recipes = [];

        /// <summary>
        /// Outside objects are entered as their own copies, so Copy finds them and returns them
        /// unchanged. They must be distinct, as a duplicate key makes this constructor throw. Keys
        /// compare by reference: two equal but separate records stay separate.
        /// </summary>
        private readonly Dictionary<object, object> copies =
            new(outside.Select(known => KeyValuePair.Create(known, known)), ReferenceEqualityComparer.Instance);
        private readonly Stack<Action> open = [];
        /// <summary>
        /// Work that must wait until the stack is empty.
        /// </summary>
        private readonly List<Action> last = [];

        public long Room { get; private set; } = room;

        public object? CopyGraph(object? source)
        {
            // This makes only the outermost object; each fill below may push more work. The
            // returned copy is complete only after both loops.
            var copy = Copy(source);
            while (open.TryPop(out var fill)) fill();
            foreach (var action in last) action();
            return copy;
        }

        /// <summary>
        /// Returns the counterpart of the source at once, though perhaps still unfilled. Only
        /// nested structs make it call itself directly; classes wait on the stack.
        /// </summary>
        private object? Copy(object? source)
        {
            if (source is null or string) return source;
            var recipe = RecipeOf(source.GetType());
            if (recipe.IsShared) return source;
            // A boxed struct is cloned into a new box, because setting fields on the given box
            // would change the source. It has no identity to record, so it is filled right away.
            if (source is ValueType) return FillFields(ShallowCopy(source), recipe);
            if (copies.TryGetValue(source, out var known)) return known;
            if (source is Delegate) return null;
            // The charge is taken before anything is made: a plain object costs 1, a list of 10
            // items costs 11.
            Room -= 1 + ((source as ICollection)?.Count ?? 0);
            if (Room < 0) throw new FormatException("The copies would take too much memory");

            // The copy is recorded before it is filled. With A pointing to B and B back to A,
            // filling B finds the copy of A here, so the cycle closes instead of running on.
            var copy = source is Array array ? CopyArray(array) : recipe.Collection?.Invoke(this, [source]) ?? CopyObject(source, recipe);
            copies.Add(source, copy);
            return copy;
        }

        private object CopyObject(object source, Recipe recipe)
        {
            var copy = ShallowCopy(source);
            if (recipe.Fields.Length > 0) open.Push(() => FillFields(copy, recipe));
            return copy;
        }

        // A shallow copy still holds the source's own references.
        private object FillFields(object copy, Recipe recipe)
        {
            // Null fields can stay as they are. A field that holds a delegate becomes null,
            // because Copy returns null for it.
            foreach (var field in recipe.Fields)
                if (field.GetValue(copy) is { } value)
                    field.SetValue(copy, Copy(value));
            return copy;
        }

        private Array CopyArray(Array source)
        {
            // The clone keeps rank, lengths and lower bounds. Elements without references are
            // finished with this; others still point to the source's objects until the fill
            // replaces them.
            var copy = (Array)source.Clone();
            if (HoldsReferences(source.GetType().GetElementType()!))
                open.Push(() =>
                {
                    var place = new int[source.Rank];
                    for (var i = 0; i < source.Length; i++)
                    {
                        // Turns the flat index into one index per dimension, the last running
                        // fastest. For lengths 2 and 3, i = 4 gives 4 % 3 = 1 in the last place,
                        // then 4 / 3 = 1 in the first: [1, 1].
                        for (int rest = i, d = source.Rank - 1; d >= 0; rest /= source.GetLength(d--))
                            place[d] = source.GetLowerBound(d) + rest % source.GetLength(d);
                        copy.SetValue(Copy(source.GetValue(place)), place);
                    }
                });
            return copy;
        }

        private List<T> CopyList<T>(List<T> source)
        {
            if (!HoldsReferences(typeof(T))) return [.. source];
            var copy = new List<T>(source.Count);
            open.Push(() =>
            {
                foreach (var item in source) copy.Add((T)Copy(item)!);
            });
            return copy;
        }

        // A key's hash may follow from its contents or its identity: keys go in when all copies are complete.
        private Dictionary<TKey, TValue> CopyMap<TKey, TValue>(Dictionary<TKey, TValue> source) where TKey : notnull
        {
            // The comparer is the source's own object, so keys are hashed and compared by the same
            // rule.
            var copy = new Dictionary<TKey, TValue>(source.Count, source.Comparer);
            open.Push(() =>
            {
                foreach (var (key, value) in source)
                {
                    // The copies are made now, which may push more fills, but the key enters the
                    // map only after those fills have run. Hashed earlier, it could land under a
                    // hash that its finished contents no longer give.
                    var (newKey, newValue) = ((TKey)Copy(key)!, (TValue)Copy(value)!);
                    last.Add(() => copy.Add(newKey, newValue));
                }
            });
            return copy;
        }

        private HashSet<T> CopySet<T>(HashSet<T> source)
        {
            var copy = new HashSet<T>(source.Comparer);
            open.Push(() =>
            {
                foreach (var item in source)
                {
                    // Waits for the same reason as a map's key.
                    var newItem = (T)Copy(item)!;
                    last.Add(() => copy.Add(newItem));
                }
            });
            return copy;
        }

        private static Recipe RecipeOf(Type type) => recipes.GetOrAdd(type, static type =>
        {
            var fields = new List<FieldInfo>();
            // Reflection on a derived type leaves out the private fields of its base types, so
            // each level is asked for the fields it declares itself.
            for (var level = type; level is not null; level = level.BaseType)
                fields.AddRange(level.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic
                    | BindingFlags.DeclaredOnly)
                    .Where(field => HoldsReferences(field.FieldType)));
            // A struct without reference fields is complete as it stands. A class is shared only
            // by its attribute, inherited ones included: even without reference fields it needs a
            // copy of its own.
            var isShared = type.IsValueType ? fields.Count == 0 : type.IsDefined(typeof(NeverCloneAttribute), inherit: true);
            return new([.. fields], isShared, CollectionCopier(type));
        });

        private static MethodInfo? CollectionCopier(Type type)
        {
            // Only the exact generic types match; a class derived from a list is copied field by
            // field like any other object.
            if (!type.IsGenericType) return null;
            var kind = type.GetGenericTypeDefinition();
            var name = kind == typeof(List<>) ? nameof(CopyList)
                : kind == typeof(Dictionary<,>) ? nameof(CopyMap)
                : kind == typeof(HashSet<>) ? nameof(CopySet)
                : null;
            return name is null ? null : typeof(Copier).GetMethod(name, BindingFlags.Instance | BindingFlags.NonPublic)!
                .MakeGenericMethod(type.GetGenericArguments());
        }

        /// <summary>
        /// Tells whether a shallow copy of such a value would still share something that needs
        /// copying. Texts cannot change, so they do not count; a struct counts if any of its fields
        /// does, at any depth.
        /// </summary>
        private static bool HoldsReferences(Type type) =>
            type != typeof(string) && !type.IsPrimitive && !type.IsPointer && (!type.IsValueType || RecipeOf(type).Fields.Length > 0);

        /// <param name="Fields">What a shallow copy still has in common with its source.</param>
        /// <param name="Collection">Rebuilds a list, map or set.</param>
        private sealed record Recipe(FieldInfo[] Fields, bool IsShared, MethodInfo? Collection);
    }
}
