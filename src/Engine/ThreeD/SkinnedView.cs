using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.ThreeD;

/// <summary>Shows a mesh that is deformed by bones. The pose is calculated on the processor.</summary>
public sealed class SkinnedView : MeshView
{
    [Designed] private SceneObject[] bones = [];
    private readonly Mesh posed = new("Pose");
    private long poseFor = -1;

    /// <summary>The bones, in the order of the mesh's bone indices.</summary>
    public SceneObject[] Bones
    {
        get => bones;
        set
        {
            (bones, poseFor) = (value, -1);
            Redraw.Ask();
        }
    }

    public override Mesh? ShownMesh
    {
        get
        {
            if (Mesh is not { } source) return null;
            if (source.Weights.Length == 0 || bones.Length == 0) return source;
            // Every movement increases one of the versions, so their sum shows whether any bone has moved.
            long now = source.Version + (long)Place.Version;
            foreach (var bone in bones) now += bone.Place.Version;
            if (now == poseFor) return posed;
            poseFor = now;
            Bake(posed);
            return posed;
        }
    }

    /// <summary>Fills a mesh with the present pose, in the local coordinates of this object.</summary>
    public void Bake(Mesh into)
    {
        if (Mesh is not { } source) return;
        var matrices = new Matrix4x4[bones.Length];
        for (var i = 0; i < matrices.Length; i++)
            matrices[i] = (i < source.BindPoses.Length ? source.BindPoses[i] : Matrix4x4.Identity) * bones[i].Place.ToWorld * Place.ToLocal;

        var positions = new Vector3[source.Positions.Length];
        var normals = new Vector3[source.Normals.Length];
        var tangents = new Vector4[source.Tangents.Length];
        for (var i = 0; i < positions.Length; i++)
        {
            var by = i < source.Weights.Length ? Blend(source.Weights[i]) : Matrix4x4.Identity;
            positions[i] = Vector3.Transform(source.Positions[i], by);
            if (i < normals.Length) normals[i] = Near.Unit(Vector3.TransformNormal(source.Normals[i], by));
            if (i < tangents.Length)
                tangents[i] = new(Near.Unit(Vector3.TransformNormal(source.Tangents[i].AsVector3(), by)), source.Tangents[i].W);
        }
        into.Positions = positions;
        into.Normals = normals;
        into.Tangents = tangents;
        into.Parts = source.Parts;
        for (var set = 0; set < Mesh.UvSets; set++) into.SetUv(set, source.Uv(set));

        Matrix4x4 Blend(BoneWeights by) =>
            Of(by.A) * by.Weights.X + Of(by.B) * by.Weights.Y + Of(by.C) * by.Weights.Z + Of(by.D) * by.Weights.W;

        Matrix4x4 Of(int bone) => bone >= 0 && bone < matrices.Length ? matrices[bone] : Matrix4x4.Identity;
    }

    protected override void Destroyed() => posed.Dispose();
}
