namespace InstructionsPlatform.Loading;

/// <summary>Loading cannot go on, and a pop-up of this name explains why.</summary>
public sealed class PlatformLoadingException(string popUpId) : Exception
{
    public string PopUpId => popUpId;
    public override string Message => popUpId;

    public static PlatformLoadingException SkuDoesNotExistException() => new("SkuDoesNotExist");
    public static PlatformLoadingException SkuLoadFailedException() => new("SkuLoadFailed");
}
