namespace App.UI.Navigation.Screens.MainMap;

/// <summary>The play centre's tutorials: nobody owns them, and each has its page.</summary>
public static class SpecialSku
{
    public enum Types { MultiplayerTutorial = 65, GiftingTutorial = 103, RacingTutorial = 146 }

    public const int MultiplayerSkuId = (int)Types.MultiplayerTutorial, GiftingTutorialSkuId = (int)Types.GiftingTutorial, RacingTutorialSkuId = (int)Types.RacingTutorial;

    public static bool IsSpecialSkuId(int id) => Enum.IsDefined((Types)id);
}
