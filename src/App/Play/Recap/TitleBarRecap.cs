using System.Globalization;
using App.UI.Texts;
using App.Utility.Texts;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using ServiceSdk.Localization;

namespace App.Play.Recap;

/// <summary>Shows a level's coins and duration above its cards.</summary>
internal sealed class TitleBarRecap : Component
{
    [field: Designed] public Label CoinCounterField { get; set; } = null!;
    [field: Designed] public Label TimeElapsedField { get; set; } = null!;
    [field: Designed] public Shape TimeBackground { get; set; } = null!;

    public void SetTimerColorBackground(Color color) => TimeBackground.Tint = color;
    public void EnableTimeUI(bool isShown) => TimeBackground.Object.Active = isShown;
    public void SetCoinSummaryEnabled(bool isShown) => CoinCounterField.Object.Parent!.Active = isShown;

    public void UpdateValueFields(int coins, int seconds)
    {
        CoinCounterField.Text = coins.ToString(CultureInfo.InvariantCulture);
        TimeElapsedField.ShowComposed(() => LocalizationManagerFacade.CurrentLocale.WriteSeconds(seconds));
    }
}
