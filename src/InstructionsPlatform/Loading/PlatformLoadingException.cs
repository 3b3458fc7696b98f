namespace InstructionsPlatform.Loading;

/// <summary>A load failed for a reason that the pop-up with this name explains.</summary>
public sealed class PlatformLoadingException(string popUpId) : Exception
{
    public string PopUpId => popUpId;
    public override string Message => popUpId;

    public static PlatformLoadingException SkuDoesNotExistException() => new("SkuDoesNotExist");
    public static PlatformLoadingException SkuLoadFailedException() => new("SkuLoadFailed");
}
