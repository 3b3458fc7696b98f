using System.Globalization;
using App.Toys;
using FigureSimulator.Figures;

namespace Journeys.Walks.Figures;

/// <summary>
/// A child with up to three figures. "figure Pelto 5.1.0 20" gives one with its firmware and battery, "friends Pelto Varno" and
/// "free Varno" change friendships.
/// </summary>
internal sealed class FigureWalk : Walk
{
    private readonly List<string> names = [];

    public FigureWalk(IReadOnlyList<string> setting) : base(setting)
    {
        foreach (var line in setting) Prepare(line.Split(' '));
        Truth = new(this);
        Child = new(this);
    }

    public override FigureTruth Truth { get; }
    public override FigureChild Child { get; }
    public static IFigureModelManager Registry => Get<IFigureModelManager>();

    /// <summary>The figures that take part.</summary>
    public List<Figure> Figures => names.ConvertAll(Find);

    private void Prepare(string[] words)
    {
        switch (words)
        {
            case ["figure", var name, var firmware, var battery]:
                var numbers = Array.ConvertAll(firmware.Split('.'), static part => int.Parse(part, CultureInfo.InvariantCulture));
                (Find(name).Firmware, Find(name).Battery) = (new(numbers[0], numbers[1], numbers[2], 0), (int)Number(battery));
                names.Add(name);
                break;
            case ["friends", var one, var other]: Toys.Companions.Befriend(Find(one), Find(other)); break;
            case ["free", var name]: Toys.Companions.Part(Find(name)); break;
        }
    }

    private Figure Find(string name) => Toys.Toys.OfType<Figure>().First(figure => figure.Kind.Name == name);
}
