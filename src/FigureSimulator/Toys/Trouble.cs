namespace FigureSimulator.Toys;

/// <summary>
/// Faults while a toy takes new software; by default there are none. Frequencies are parts of 1; places are counted in
/// packets of the image that the toy has received.
/// </summary>
public sealed class Trouble
{
    /// <summary>How often packets of the image, and the toy's requests for them, get lost.</summary>
    public double LosesPackets { get; init; }

    /// <summary>How often the toy asks twice for one block.</summary>
    public double RepeatsRequests { get; init; }
    public double AsksOutOfOrder { get; init; }

    /// <summary>How often the toy waits for up to a second before it answers.</summary>
    public double AnswersLate { get; init; }

    /// <summary>How fast the toy writes its memory; 0: at once.</summary>
    public int BytesPerSecond { get; init; }
    public Refusal Refuses { get; init; }

    public int? LosesLinkAt { get; init; }
    public int? LosesPowerAt { get; init; }

    /// <summary>The place after which the toy falls silent, while its link stays. Only figures do that.</summary>
    public int? FallsSilentAt { get; init; }

    /// <summary>The place at which a bit of the image is stored wrongly.</summary>
    public int? RemembersWronglyAt { get; init; }

    public Random Random { get; init; } = new(1);

    internal bool Happens(double often) => often > 0 && Random.NextDouble() < often;
    internal double SecondsLate() => Happens(AnswersLate) ? Random.NextDouble() : 0;
}

public enum Refusal
{
    None,

    /// <summary>The toy refuses the image before the transfer.</summary>
    Beforehand,

    /// <summary>The toy reports the image as damaged.</summary>
    Afterwards,

    /// <summary>The toy has the image but does not start it.</summary>
    AtStart,
}
