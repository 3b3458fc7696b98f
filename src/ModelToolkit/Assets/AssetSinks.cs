namespace ModelToolkit.Assets;

public enum ContentErrorType { MissingAsset, WrongAsset, Inconsistency }

/// <summary>Records assets that could not be loaded.</summary>
public interface ITracking
{
    void RecordMissingAssetError(Type type, AssetArgs args);
    void RecordWrongAssetError(Type type, AssetArgs args);
}

/// <summary>Collects faults in the contents for their makers.</summary>
public interface IContentChecker
{
    void RecordError(ContentErrorType errorType, string errorMessage);
}
