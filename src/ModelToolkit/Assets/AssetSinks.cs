namespace ModelToolkit.Assets;

public enum ContentErrorType { MissingAsset, WrongAsset, Inconsistency }

/// <summary>Records assets that could not be loaded.</summary>
public interface ITracking
{
    void RecordMissingAssetError(Type type, AssetArgs args);
    void RecordWrongAssetError(Type type, AssetArgs args);
}

/// <summary>Tells the makers of the content what is wrong with it.</summary>
public interface IContentChecker
{
    void RecordError(ContentErrorType errorType, string errorMessage);
}
