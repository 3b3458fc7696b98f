using App.Utility;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// A set and the times at which it was collected, removed and unboxed. Times are never deleted; the latest one determines the
/// current state. A new change therefore always gets a later time than all earlier ones, even if those come from a device
/// whose clock is ahead.
/// </summary>
public sealed class DigitalCollectionState
{
    [JsonProperty("sku")] private string sku = "";
    [JsonProperty("addedTimestamp")] private string added = "";
    [JsonProperty("removedTimestamp")] private string removed = "";
    [JsonProperty("unboxedTimestamp")] private string unboxed = "";
    [JsonProperty("unboxAnimationPlayedTimestamp")] private string unboxAnimationPlayed = "";

    private DigitalCollectionState()
    {
    }

    public DigitalCollectionState(string sku, DateTime? added = null, DateTime? removed = null, DateTime? unboxed = null,
        DateTime? unboxAnimationPlayed = null)
    {
        this.sku = sku;
        this.added = DateTimeUtility.DateToString(added);
        this.removed = DateTimeUtility.DateToString(removed);
        this.unboxed = DateTimeUtility.DateToString(unboxed);
        this.unboxAnimationPlayed = DateTimeUtility.DateToString(unboxAnimationPlayed);
    }

    public string Sku => sku;
    public DateTime? AddedTimestamp => DateTimeUtility.StringToNullableDate(added);
    public DateTime? RemovedTimestamp => DateTimeUtility.StringToNullableDate(removed);
    public DateTime? UnboxedTimestamp => DateTimeUtility.StringToNullableDate(unboxed);
    public DateTime? UnboxAnimationPlayedTimestamp => DateTimeUtility.StringToNullableDate(unboxAnimationPlayed);

    public DigitalCollectionState Clone() => (DigitalCollectionState)MemberwiseClone();

    private string Latest(DateTime now) => DateTimeUtility.DateToString(
        DateTimeUtility.After(now, AddedTimestamp, RemovedTimestamp, UnboxedTimestamp, UnboxAnimationPlayedTimestamp));

    public void AddToCollection(DateTime now) => added = Latest(now);
    public void RemoveFromCollection(DateTime now) => removed = Latest(now);
    public void Unbox(DateTime now) => unboxed = Latest(now);
    public void MarkUnboxAnimationPlayed(DateTime now) => unboxAnimationPlayed = Latest(now);
}
