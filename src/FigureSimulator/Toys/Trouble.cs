namespace FigureSimulator.Toys;

/// <summary>
/// What goes wrong while a toy takes new software; nothing unless it is told. Parts of 1 say how often, places are
/// counted in packets of the image that the toy has heard.
/// </summary>
public sealed class Trouble
{
    /// <summary>Those of the image, and the toy's requests for them.</summary>
    public double LosesPackets { get; init; }

    /// <summary>Asks twice for one block.</summary>
    public double RepeatsRequests { get; init; }
    public double AsksOutOfOrder { get; init; }

    /// <summary>Thinks for up to a second.</summary>
    public double AnswersLate { get; init; }

    /// <summary>How fast a figure writes its memory; 0: at once.</summary>
    public int BytesPerSecond { get; init; }
    public Refusal Refuses { get; init; }

    public int? LosesLinkAt { get; init; }
    public int? LosesPowerAt { get; init; }

    /// <summary>Its link stays, and nothing comes any more. Only figures do that.</summary>
    public int? FallsSilentAt { get; init; }

    /// <summary>A bit of the image turns over in its memory.</summary>
    public int? RemembersWronglyAt { get; init; }

    public Random Random { get; init; } = new(1);

    internal bool Happens(double often) => often > 0 && Random.NextDouble() < often;
    internal double SecondsLate() => Happens(AnswersLate) ? Random.NextDouble() : 0;
}

public enum Refusal
{
    None,

    /// <summary>It does not even want to hear the image.</summary>
    Beforehand,

    /// <summary>It finds the image damaged.</summary>
    Afterwards,

    /// <summary>It has the image and does not start it.</summary>
    AtStart,
}
