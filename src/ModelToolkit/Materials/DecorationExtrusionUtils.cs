/*
 * Holds how far and which way prints are lifted, and hands both to the shaders as a global number
 * and two global keywords. Setting either property passes on both values through SetupExtrusion.
 */
using Engine;
using Engine.ThreeD;
using ModelToolkit.Settings;

namespace ModelToolkit.Materials;

public enum ExtrusionMode { None, AlongNormals, AlongView }

/// <summary>Lifts prints off their parts while they are drawn.</summary>
public static class DecorationExtrusionUtils
{
    private const float UsualFactor = 0.01f;

    static DecorationExtrusionUtils() => StaticState.Cleared += static () =>
    {
        ExtrusionFactor = UsualFactor;
        ExtrusionMode = ExtrusionMode.AlongNormals;
    };

    public static float ExtrusionFactor
    {
        get;
        set
        {
            field = value;
            SetupExtrusion();
        }
    } = UsualFactor;

    public static ExtrusionMode ExtrusionMode
    {
        get;
        set
        {
            field = value;
            SetupExtrusion();
        }
    } = ExtrusionMode.AlongNormals;

    /// <summary>
    /// Has to be called once for the starting values, since property initialisers fill the fields
    /// without running the setters. At most one keyword is on; None turns both off.
    /// </summary>
    public static void SetupExtrusion()
    {
        Material.Global.Set(Constants.SHADER_EXTRUSION_FACTOR, ExtrusionFactor);
        Material.GlobalKeywords[Constants.KW_EXTRUDE_ALONG_NORMALS] = ExtrusionMode == ExtrusionMode.AlongNormals;
        Material.GlobalKeywords[Constants.KW_EXTRUDE_ALONG_VIEW] = ExtrusionMode == ExtrusionMode.AlongView;
    }
}
