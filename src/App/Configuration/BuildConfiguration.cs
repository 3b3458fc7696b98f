namespace App.Configuration;

public enum AppStoreType { NoStore = 0, GooglePlay = 1, Amazon = 2, TenCent = 3, Huawei = 4, iOS = 5, iOSChina = 6, AmazonChina = 7 }

public enum BuildVariant { None = 0, Development = 1, Qa = 2, Stable = 3, Release = 4, BuildingInstructions = 5 }

/// <summary>The store, the variant and the web domain for which this program was built.</summary>
public sealed class BuildConfiguration
{
    public AppStoreType AppStoreType { get; init; }
    public BuildVariant BuildVariant { get; init; }

    /// <summary>The company's domain, to which the links on boxes and in instructions lead.</summary>
    public string WebDomain { get; init; } = "companion.example";

    public bool IsChineseAppStore() =>
        AppStoreType is AppStoreType.TenCent or AppStoreType.Huawei or AppStoreType.iOSChina or AppStoreType.AmazonChina;

    public override string ToString() => $"appStoreType: {AppStoreType}\nbuildVariant: {BuildVariant}\n";
}
