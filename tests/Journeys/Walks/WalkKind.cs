using Journeys.Walks.Building;
using Journeys.Walks.Family;
using Journeys.Walks.Field;
using Journeys.Walks.Figures;

namespace Journeys.Walks;

/// <summary>What a walk is about.</summary>
/// <param name="Name">Also that of the folder with its steps, truths and short walks.</param>
/// <param name="MakeSetting">Chooses what is given when a walk at random begins.</param>
internal sealed record WalkKind(string Name, Func<Random, IEnumerable<string>> MakeSetting, Func<IReadOnlyList<string>, Walk> Begin)
{
    private static readonly WalkKind[] all =
    [
        new("Figures", FigureChild.MakeSetting, static setting => new FigureWalk(setting)),
        new("Field", FieldChild.MakeSetting, static setting => new FieldWalk(setting)),
        new("Family", FamilyChild.MakeSetting, static setting => new FamilyWalk(setting)),
        new("Building", BuildingChild.MakeSetting, static setting => new BuildingWalk(setting)),
    ];

    public static WalkKind Named(string name) => Array.Find(all, kind => kind.Name == name)
        ?? throw new ArgumentException($"There is no kind of walk {name}, only {string.Join(", ", all.Select(static kind => kind.Name))}.");
}
