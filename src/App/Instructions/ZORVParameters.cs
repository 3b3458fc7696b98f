using App.UI.Navigation.Screens;
using ProductGlue.Progress;

namespace App.Instructions;

/// <summary>Opens a set's building instructions.</summary>
public sealed class ZORVParameters(int sku, string modelIdentifier, string pathIdentifier, bool bagDisabled,
    UiScreenType regularReturnScreen,
    UiScreenType buildCompleteReturnScreen, ScreenParameter? buildCompleteParameters) : ScreenParameter
{
    /// <summary>The set's number.</summary>
    public int Sku { get; } = sku;
    public string ModelIdentifier { get; } = modelIdentifier;
    public string PathIdentifier { get; } = pathIdentifier;
    public bool BagDisabled { get; } = bagDisabled;
    public UiScreenType RegularReturnScreen { get; } = regularReturnScreen;

    /// <summary>Used only with <see cref="BuildCompleteParameters"/>.</summary>
    public UiScreenType BuildCompleteReturnScreen { get; } = buildCompleteReturnScreen;
    public ScreenParameter? BuildCompleteParameters { get; } = buildCompleteParameters;

    /// <summary>Called once a visit, when the last step has been reached.</summary>
    public Action? BuildCompleteCallback { get; set; }

    /// <summary>Called with the progress of the whole set whenever it has been saved during the visit.</summary>
    public Action<SkuProgressSettings>? ProgressCallback { get; set; }

    /// <summary>The name of this visit in analytics.</summary>
    public string ZorvNavigationEvent { get; set; } = "";
}
