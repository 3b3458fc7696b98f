/*
 * Wraps self-describing data in the envelope for unstructured events and puts that into a tracker
 * payload. Data and encoding can be set until GetPayload is called, which builds a new payload
 * each time.
 */
using Analytics.Payloads;

namespace Analytics.Events;

/// <summary>Self-describing data in the protocol's own envelope.</summary>
public sealed class SelfDescribing(SelfDescribingJson? eventData) : AbstractEvent<SelfDescribing>
{
    private SelfDescribingJson? eventData = eventData;
    /// <summary>
    /// False unless set, so the data goes out as plain JSON by default.
    /// </summary>
    private bool base64Encode;

    public override IEventType eventType => IEventType.Base64Encoded;

    public override SelfDescribing Self() => this;

    public SelfDescribing SetEventData(SelfDescribingJson? data)
    {
        eventData = data;
        return this;
    }

    public SelfDescribing SetBase64Encode(bool encode)
    {
        base64Encode = encode;
        return this;
    }

    public override SelfDescribing Build()
    {
        Utils.CheckArgument(eventData is not null, "EventData cannot be null.");
        return this;
    }

    public override IPayload GetPayload()
    {
        var payload = new TrackerPayload();
        payload.Add(Constants.EVENT, Constants.EVENT_UNSTRUCTURED);
        // Needs event data: with null this line throws.
        var envelope = new SelfDescribingJson(Constants.SCHEMA_UNSTRUCT_EVENT, eventData!.GetDictionary());
        // The flag selects the key as well as the encoding.
        payload.AddJson(envelope.GetDictionary(), base64Encode, Constants.UNSTRUCTURED_ENCODED, Constants.UNSTRUCTURED);
        return AddDefaultPairs(payload);
    }
}
