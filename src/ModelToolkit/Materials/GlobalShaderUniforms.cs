/*
 * Copies its designed fields into the global shader values, each under the field's own name.
 * SetValues does this once at the start and again in each frame, so a field changed while the
 * scene runs reaches the shaders without a further call. Nothing is compared first: a value set
 * globally elsewhere under one of these names is overwritten in the next frame.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;

namespace ModelToolkit.Materials;

/// <summary>Numbers that all shaders of the bricks share, kept as the scene has them.</summary>
public sealed class GlobalShaderUniforms : Component
{
    /// <summary>
    /// The names from here on are also the names the shaders get, through nameof. Renaming a field
    /// renames its global value, and a shader that reads the old name no longer gets it.
    /// </summary>
    [Designed] public float _GLinearSpace = 1;
    [Designed] public float _PRoughness = 0.008f;
    [Designed] public float _PMetallic;
    [Designed] public float _PLambertPower = 1.5f;
    [Designed] public float _PLVPower = 5;
    [Designed] public float _PFresnelPower = 5;
    [Designed] public float _PReflectionSaturation = 1;
    [Designed] public float _PReflectionIntesity = 0.5f;
    [Designed] public float _PColorOffset;
    [Designed] public float _PColorScale = 1.1f;
    [Designed] public float _PColorScaleBlack = 1.87f;
    [Designed] public float _PColorScalePower = 5;
    [Designed] public float _PLambertOffset = 0.2f;
    [Designed] public float _PLVOffset;
    [Designed] public float _PF0 = 0.1f;
    [Designed] public float _PF90 = 0.5f;
    [Designed] public Color _OpaColorN = new(0.2196078f, 0.8509804f, 0.8157628f, 0.2f);
    [Designed] public Color _OpaColorT = new(0.534321f, 0.03900001f, 0.78f, 0.3f);
    [Designed] public Vector4 _OMarkersN = new(0.85f, 0.97f, 1, 1.1f);
    [Designed] public Vector4 _OMarkersT = new(0.3f, 0.45f, 0.5f, 0.6f);

    protected override void Started() => SetValues();
    protected override void EachFrame() => SetValues();

    public void SetValues()
    {
        var global = Material.Global;
        // Only numbers fit into this list; the colours and vectors are set one by one below. A new
        // field has no effect on the shaders until it is added here or there.
        foreach (var (name, value) in (ReadOnlySpan<(string, float)>)
        [
            (nameof(_GLinearSpace), _GLinearSpace), (nameof(_PRoughness), _PRoughness), (nameof(_PMetallic), _PMetallic),
            (nameof(_PLambertPower), _PLambertPower), (nameof(_PLVPower), _PLVPower), (nameof(_PFresnelPower), _PFresnelPower),
            (nameof(_PReflectionSaturation), _PReflectionSaturation), (nameof(_PReflectionIntesity), _PReflectionIntesity),
            (nameof(_PColorOffset), _PColorOffset), (nameof(_PColorScale), _PColorScale), (nameof(_PColorScaleBlack), _PColorScaleBlack),
            (nameof(_PColorScalePower), _PColorScalePower), (nameof(_PLambertOffset), _PLambertOffset), (nameof(_PLVOffset), _PLVOffset),
            (nameof(_PF0), _PF0), (nameof(_PF90), _PF90),
        ]) global.Set(name, value);
        global.Set(nameof(_OpaColorN), _OpaColorN);
        global.Set(nameof(_OpaColorT), _OpaColorT);
        global.Set(nameof(_OMarkersN), _OMarkersN);
        global.Set(nameof(_OMarkersT), _OMarkersT);
    }
}
