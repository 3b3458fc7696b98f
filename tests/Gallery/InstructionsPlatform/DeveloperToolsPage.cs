using InstructionsPlatform.Agents;
using ProductGlue;

namespace Gallery.InstructionsPlatform;

/// <summary>A set with the developers' tools over it, which receive all its events.</summary>
public abstract class DeveloperToolsPage : StepsPage
{
    private protected DeveloperTools? Tools { get; private set; }

    public override void Notify(EventArgument argument)
    {
        base.Notify(argument);
        Tools?.Hear(argument);
    }

    private protected async Task<DeveloperTools> LoadWithTools(string sku)
    {
        await Load(sku);
        return Tools = new(new(this, this), Root.Rect, View!);
    }
}
