using Analytics.Contexts;
using Analytics.Events;
using Analytics.Payloads;
using InstructionsPlatform.Tracking;

namespace App.Analytics.Events;

/// <summary>
/// An event of the building instructions. Its contexts are read at once, because the next step may begin before the event is
/// sent.
/// </summary>
public sealed class BuildingEvent : GenericEvent
{
    public BuildingEvent(TrackingEvent building)
    {
        SetSchema(SchemaOf(building.Event));
        foreach (var (key, value) in building.Event.TrackingData()) SetValue(key, value);
        AddCustomContexts([.. building.TrackingContexts.Select(static context => new Circumstances(context))]);
    }

    /// <summary>Short names belong to the schemas of the company's building apps.</summary>
    private static string SchemaOf(ITrackingContext context) =>
        context.HasFullIdentifier ? context.Identifier : $"iglu:orvant.biappglobal/{context.Identifier}/jsonschema/1-0-0";

    private sealed class Circumstances(ITrackingContext context) : IContext
    {
        private readonly SelfDescribingJson json = new(SchemaOf(context), new OrderedDictionary<string, object?>(context.TrackingData()));
        public SelfDescribingJson GetJson() => json;
    }
}
