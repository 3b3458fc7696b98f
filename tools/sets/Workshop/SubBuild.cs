using System.Numerics;
using System.Xml.Linq;

namespace Sets;

internal sealed class SubBuild(string title, string id)
{
    public string Title => title;
    public string Id => id;
    public List<Step> Steps { get; } = [];
    public List<(SubBuild SubBuild, XElement Element)> Copies { get; } = [];
    public List<View> Openings { get; } = [];

    /// <summary>The place of a tilted sub-build in the model; its own steps show it upright all the same.</summary>
    public Place? Frame { get; set; }

    public List<Piece> AllPieces => [.. Steps.SelectMany(step => step.AllPieces)];

    /// <summary>The steps in the order in which they are built: those of a sub-build before the step that mounts it.</summary>
    public IEnumerable<Step> StepsInOrder => Steps.SelectMany(step => step.SubBuilds.SelectMany(inner => inner.StepsInOrder).Append(step));

    public IEnumerable<SubBuild> AllSubBuilds =>
        Steps.SelectMany(step => step.SubBuilds).SelectMany(inner => inner.AllSubBuilds.Prepend(inner));

    public Step AddStep(string stepTitle, string stepId)
    {
        Steps.Add(new(stepTitle, stepId));
        return Steps[^1];
    }

    public XElement Write(string element)
    {
        var pieces = AllPieces;
        // A brick that stands upright in the sub-build: the file turns the whole sub-build by it.
        var upright = Frame is { } frame ? pieces.First(piece => MathF.Abs(Quaternion.Dot(piece.Place.Turn, frame.Turn)) > 0.99999f) : null;
        var pose = new Pose(upright?.Place, default, Pose.Standard);
        var written = new XElement(element, new XAttribute("uuid", id), new XAttribute("name", title),
            new XAttribute("cameraType", "Standard"),
            new XAttribute("cameraFocusPoint", Place.Text(new Bounds(pieces, pose, []).Middle)), new XAttribute("cameraDistance", 40),
            new XAttribute("visibleFitting", new Bounds(pieces, pose, []).InFile),
            upright is null ? null : new XAttribute("originRef", upright.BoneName));
        ShareFrames(pose);
        var visible = new List<Piece>();
        foreach (var step in Steps)
        {
            List<Piece> added = [.. step.AllPieces];
            visible.AddRange(added);
            pose = pose.Then(step);
            var all = new Bounds(pieces, pose, []);
            var shown = step.Write(pose, all, [.. visible.Where(piece => !step.Away.Contains(piece))], added);
            shown.Add(step.Pieces.Select(piece => piece.Reference("In")), step.SubBuilds.Select(built => built.Write("SubBuild")),
                step.SubBuilds.SelectMany(built => built.Copies).Select(copy => copy.Element),
                step.Views.Select(view => view.Write(pose.Then(view), new(pieces, pose.Then(view), []), visible, added)));
            if (step.Behaviors.Count > 0) shown.Add(new XElement("Behaviors", step.Behaviors.Select(name => new XElement(name))));
            written.Add(shown);
        }
        written.Add(Openings.Select(view => view.Write(pose.Then(view), new(pieces, pose.Then(view), []), visible, visible)));
        return written;
    }
    private void ShareFrames(Pose pose)
    {
        var shown = new List<(Step, Pose, Vector3[])>();
        var visible = new List<Piece>();
        foreach (var step in Steps)
        {
            visible.AddRange(step.AllPieces);
            pose = pose.Then(step);
            shown.Add((step, pose, [.. visible.Where(piece => !step.Away.Contains(piece)).SelectMany(piece => piece.Outline),
                .. step.Explosions.SelectMany(explosion => explosion.Corners())]));
        }
        Framing.Share(shown);
    }
}
