namespace App.Sets;

/// <summary>The tutorials of the play centre. They have set pages, but are in no collection.</summary>
public static class SpecialSku
{
    public enum Types { MultiplayerTutorial = 65, GiftingTutorial = 103, RacingTutorial = 146 }

    public const int MultiplayerSkuId = (int)Types.MultiplayerTutorial, GiftingTutorialSkuId = (int)Types.GiftingTutorial,
        RacingTutorialSkuId = (int)Types.RacingTutorial;

    public static bool IsSpecialSkuId(int id) => Enum.IsDefined((Types)id);
}
