namespace Engine.ThreeD;

/// <summary>The declarations that are inserted at the beginning of every shader.</summary>
public static class ShaderLibrary
{
    internal const string Common = """
        uniform mat4 _View;
        uniform mat4 _Projection;
        uniform mat4 _ViewProjection;
        uniform vec4 _EyePosition;   // w is 1 for a perspective camera
        uniform vec4 _ScreenSize;    // width, height and their reciprocals
        uniform vec4 _Time;          // seconds
        """;

    internal const string Vertex = """
        layout(location = 0) in vec3 aPosition;
        layout(location = 1) in vec3 aNormal;
        layout(location = 2) in vec4 aTangent;
        layout(location = 3) in vec2 aUv0;
        layout(location = 4) in vec2 aUv1;
        layout(location = 5) in vec2 aUv2;
        layout(location = 6) in vec2 aUv3;
        layout(location = 8) in mat4 aToWorld;

        vec3 ToWorld(vec3 point) { return (aToWorld * vec4(point, 1)).xyz; }
        vec4 ToClip(vec3 worldPoint) { return _ViewProjection * vec4(worldPoint, 1); }

        // Also correct if the matrix stretches or mirrors.
        vec3 NormalToWorld(vec3 normal)
        {
            vec3 x = aToWorld[0].xyz, y = aToWorld[1].xyz, z = aToWorld[2].xyz;
            vec3 turned = cross(y, z) * normal.x + cross(z, x) * normal.y + cross(x, y) * normal.z;
            return turned * sign(dot(x, cross(y, z)));
        }
        """;
}
