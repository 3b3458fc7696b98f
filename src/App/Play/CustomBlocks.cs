using App.Toys.Levels;
using DeviceSdk.Figures;

namespace App.Play;

/// <summary>The blocks of a level whose effect can be chosen on the toy.</summary>
internal static class CustomBlocks
{
    /// <summary>The settings of each block, in the order of the options that can be chosen.</summary>
    private static readonly IReadOnlyDictionary<TagEventDescriptors, CustomBlockSetting[]> options =
        new Dictionary<TagEventDescriptors, CustomBlockSetting[]>
        {
            [TagEventDescriptors.CustomizableBlock1] =
                [CustomBlockSetting.StarBonus, CustomBlockSetting.ZedevuZareruze, CustomBlockSetting.Rivovedo,
                    CustomBlockSetting.CoinsFromCustomBlock1],
            [TagEventDescriptors.CustomizableBlock2] =
                [CustomBlockSetting.StarBonus, CustomBlockSetting.ZedevuZareruze, CustomBlockSetting.Rivovedo,
                    CustomBlockSetting.CoinsFromCustomBlock2],
            [TagEventDescriptors.CustomizableBlockTime] =
                [CustomBlockSetting.Add10Seconds, CustomBlockSetting.Add15Seconds, CustomBlockSetting.Add30Seconds,
                    CustomBlockSetting.EnterHurryUpMode],
        };

    /// <summary>Returns null for another tag, and for an option that only newer figures have.</summary>
    public static CustomBlockSetting? SettingOf(TagEventDescriptors block, int option) =>
        options.TryGetValue(block, out var settings) && (uint)option < settings.Length ? settings[option] : null;

    /// <summary>Returns what is recorded when a figure passes the block; null if that gives coins, which are reported as separate events.</summary>
    public static GameEvent? EventOf(TagEventDescriptors block, CustomBlockSetting setting) => (block, setting) switch
    {
        (_, CustomBlockSetting.CoinsFromCustomBlock1 or CustomBlockSetting.CoinsFromCustomBlock2) => null,
        (TagEventDescriptors.CustomizableBlock1, _) => GameEvent.ItemsCustomizableBlock1,
        (TagEventDescriptors.CustomizableBlock2, _) => GameEvent.ItemsCustomizableBlock2,
        _ => GameEvent.ItemsCustomizableTimeBlock,
    };
}
