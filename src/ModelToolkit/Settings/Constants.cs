namespace ModelToolkit.Settings;

/// <summary>Names that the materials, scene parts, sprites, lights and views of a model share.</summary>
public static class Constants
{
    // Values of the shaders.
    public const string SHADER_COLOR = "_Color";
    public const string SHADER_QRP_COLOR = "_BaseColor";
    public const string SHADER_MAIN_TEX = "_MainTex";
    public const string SHADER_BASE_MAP = "_BaseMap";
    public const string SHADER_CUBE_TEX = "_Cube";
    public const string SHADER_BUMP_MAP = "_BumpMap";
    public const string SHADER_PAINT_MAP = "_PaintMap";
    public const string SHADER_NOISE_SIZE = "_NoiseSizeCoeff";
    public const string SHADER_NOISE_DENSITY = "_NoiseDensity";
    public const string SHADER_SPECULAR_HIGHLIGHTS = "_SpecularHighlights";
    public const string SHADER_OFFSET = "_Offset";
    public const string SHADER_MODE = "_Mode";
    public const string SHADER_SRC_BLEND = "_SrcBlend";
    public const string SHADER_DST_BLEND = "_DstBlend";
    public const string SHADER_COLOR_MASK = "_ColorMask";
    public const string SHADER_Z_WRITE = "_ZWrite";
    public const string SHADER_CULL_MODE = "_CullMode";
    public const string SHADER_STENCIL_MASK = "_Stencil";
    public const string SHADER_STENCIL_OP = "_StencilOp";
    public const string SHADER_STENCIL_COMP = "_StencilComp";
    public const string SHADER_SPEC_SELECTOR = "_SpecSelector";
    public const string SHADER_MARK = "_Mark";
    public const string SHADER_MARK_X = "_MarkX";
    public const string SHADER_MARK_Y = "_MarkY";
    public const string SHADER_MASK = "_Mask";
    public const string SHADER_ALPHA = "_Alpha";
    public const string SHADER_FLASHING = "_Flashing";
    public const string SHADER_BUMP_FACTOR = "_BumpFactor";
    public const string SHADER_Z_TEST = "_ZTest";
    public const string SHADER_SPECIFIC_DATA = "_SpecificData";
    public const string SHADER_SPHERICAL_HARMONICS = "_SH";
    public const string SHADER_SPHERICAL_HARMONICS_MAIN_LIGHT = "_SHml";
    public const string SHADER_SSAO_STRENGTH = "_SSAOFactor";
    public const string SHADER_SSAO_RADIUS = "_SSAORadius";
    public const string SHADER_SSAO_FALLOFF = "_SSAOFalloff";
    public const string SHADER_SSAO_AREA = "_SSAOArea";
    public const string SHADER_RANDOM_TEXTURE = "_RandomTexture";
    public const string SHADER_BLUR_OFFSET = "_BlurOffset";
    public const string SHADER_SSAO_TEX = "_SSAOTex";
    public const string SHADER_SSAO_DEPTH_FALLOFF = "_SSAODepthFalloff";
    public const string SHADER_GLOW_STENCIL_TX = "_StencilTex";
    public const string SHADER_TEXEL_SIZE = "_TexelSize";
    public const string SHADER_FOIL_COLOR = "_FoilColor";
    public const string SHADER_TARGET_RESOLUTION = "_TargetResolution";
    public const string SHADER_DP_PREV_TEX = "_PrevDepthTex";
    public const string SHADER_DP_MAIN_DEPTH = "_MainDepthTex";
    public const string SHADER_DP_DOWN_DEPTH = "_LowDepthTex";
    public const string SHADER_DP_NORMAL = "_NormalTex";
    public const string SHADER_DP_DEPTH0_TEX = "_Depth0Tex";
    public const string SHADER_DP_DEPTH1_TEX = "_Depth1Tex";
    public const string SHADER_DP_DEPTH2_TEX = "_Depth2Tex";
    public const string SHADER_DP_DEPTH3_TEX = "_Depth3Tex";
    public const string SHADER_DP_LAYER0_TEX = "_Layer0Tex";
    public const string SHADER_DP_LAYER1_TEX = "_Layer1Tex";
    public const string SHADER_DP_LAYER2_TEX = "_Layer2Tex";
    public const string SHADER_DP_LAYER3_TEX = "_Layer3Tex";
    public const string SHADER_DP_LAYER0_REFT_TEX = "_R0Tex";
    public const string SHADER_DP_MARK_TEX = "_MarkTex";
    public const string SHADER_DP_OUTLINE_COLOR = "_OutlineColor";
    public const string SHADER_DP_MARK = "_Mark";
    public const string SHADER_DP_MARK_Y = "_MarkY";
    public const string SHADER_VIEWPORT = "_Viewport";
    public const string SHADER_RECT = "_Rect";
    public const string SHADER_VIEW_SPACE_LIGHT_DIR = "_ViewSpaceLightDir";
    public const string SHADER_SHADOW_VIEW = "_ShadowView";
    public const string SHADER_SHADOW_PROJ = "_ShadowProj";
    public const string SHADER_SHADOW_MAP = "_ShadowMap";
    public const string SHADER_SHADOW_COLOR = "_ShadowColor";
    public const string SHADER_SHADOW_BASE_TEX = "_ShadowBaseTex";
    public const string SHADER_SHADOW_PROJ_PARAMS = "_ShadowProjParams";
    public const string SHADER_BLUR_RADIUS = "_Radius";
    public const string SHADER_SHADOW_INTENSITY = "_ShadowIntensity";
    public const string SHADER_ROUND_CORNERS_RADIUS = "_WidthHeightRadius";
    public const string SHADER_BKG_COLOR = "_BkgColor";
    public const string SHADER_OUTLINE_COLOR = "_OutlineColor";
    public const string SHADER_BUTTON_COLOR = "_ButtonColor";
    public const string SHADER_EXTRA_DATA = "_ExtraData";
    public const string SHADER_ICON_TEX2 = "_IconTex2";
    public const string SHADER_BUTTON2_FADE = "_Button2Fade";
    public const string SHADER_ICON_TEX1 = "_IconTex1";
    public const string SHADER_BUTTON1_FADE = "_Button1Fade";
    public const string SHADER_SIN_COS = "_SinCos";
    public const string SHADER_FADE = "_Fade";
    public const string SHADER_EXTRA_BUTTON = "_ExtraButton";
    public const string SHADER_EXTRUSION_FACTOR = "_ExtrusionFactor";
    public const string SHADER_OUTLINE_OFFSET = "_OutlineOffset";
    public const string SHADER_TEXTURE_TRANSFORM = "_TexTransform";

    // Shaders.
    public const string SN_DP_FIRST_LAYER = "Hidden/FirstLayerThickShader";
    public const string SN_DP_FIRST_LAYER_DEPTH = "Hidden/FirstLayerDepthShader";
    public const string SN_DP_SECOND_LAYER = "Hidden/SecondLayerShader";
    public const string SN_DP_BLEND = "Hidden/DpBlend";
    public const string SN_EOP_BLEND = "Hidden/EopBlend";
    public const string SN_DP_BLEND_GHOSTS = "Hidden/DpBlendGhosts";
    public const string SN_DP_TRANSPARENT_OUTLINE = "Hidden/DpTransparentOutline";
    public const string SN_DP_ARROW = "Hidden/DpArrow";
    public const string SN_DP_FIRST_LAYER_ST = "Hidden/DpFirstLayerStandard";
    public const string SN_DP_SECOND_LAYER_ST = "Hidden/DpSecondLayerStandard";
    public const string SN_SHADOW_MAP = "Hidden/ShadowMap";
    public const string SN_SHADOW_COLOR = "Hidden/ShadowColor";
    public const string SN_SHADOW_BASE = "Hidden/ShadowBase";
    public const string SN_SHADOW_BASE2 = "Hidden/ShadowBase2";
    public const string SN_SHADOW_BLUR = "Hidden/ShadowBlur";
    public const string SN_OPAQUE_WITH_SHADOWS = "Hidden/ShadowReplacements";
    public const string SN_ADJUST_ALPHA = "Hidden/AdjustAlpha";
    public const string SN_COLOR_CLEAR = "Hidden/ColorClear";
    public const string SN_TEX_CLEAR = "Hidden/TexClear";
    public const string SN_COPY_RECT = "Hidden/CopyRect";
    public const string SN_BLIT_RECT = "Hidden/BlitRect";
    public const string SN_BLEND_COPY = "Hidden/BlendCopy";
    public const string SN_ROUNDED_CORNERS = "UI/RoundedCorners";
    public const string SN_EOP_BACKGROUND = "Hidden/EopBackground";
    public const string SN_ODR_OUTLINE = "Hidden/ODROutline";
    public const string SN_FOIL_DOUBLE_SIDED = "Hidden/FoilDoubleSided";
    public const string SN_FOIL_ONE_SIDED = "Hidden/FoilOneSided";
    public const string SN_ZRP_FOIL_ONE_SIDED = "Custom/ZRP_FoilOneSided";
    public const string SN_ZRP_FOIL_DOUBLE_SIDED = "Custom/ZRP_FoilDoubleSided";
    public const string SN_FUNCTION_ARROWS = "Unlit/FunctionArrow";
    public const string SN_DECO_MASK = "Hidden/DecorationMask";
    public const string SN_SSAO = "Hidden/SSAO_ComputeAO";
    public const string SN_DOWNSAMPLE_DEPTH = "Hidden/DownsampleDepth";
    public const string SN_SSAO_BLUR = "Hidden/SSAO_Blur";
    public const string SN_SSAO_UPSAMPLE_BLEND = "Hidden/SSAO_UpsampleBlend";
    public const string SN_COPY_DEPTH = "Hidden/CopyDepth";
    public const string SN_STEP_CAMERA_AREA = "Hidden/StepCameraArea";
    public const string SN_QRP_FOIL_ONE_SIDED = "Hidden/QRP_FoilOneSided";
    public const string SN_QRP_FOIL_DOUBLE_SIDED = "Hidden/QRP_FoilDoubleSided";

    // Switches of the shaders.
    public const string KW_NORMALMAP = "_NORMALMAP";
    public const string KW_GLITTER = "_GLITTER";
    public const string KW_ALPHATEST_ON = "_ALPHATEST_ON";
    public const string KW_ALPHABLEND_ON = "_ALPHABLEND_ON";
    public const string KW_ALPHAPREMULTIPLY_ON = "_ALPHAPREMULTIPLY_ON";
    public const string KW_SPECULARHIGHLIGHTS_OFF = "_SPECULARHIGHLIGHTS_OFF";
    public const string KW_FOIL_EFFECT = "FOIL_EFFECT";
    public const string KW_COLOR_ON_BOTH_SIDES = "COLOR_ON_BOTH_SIDES";
    public const string KW_USE_OUTLINE = "USE_OUTLINE";
    public const string KW_USE_LAYER3 = "USE_LAYER3";
    public const string KW_USE_LAYER4 = "USE_LAYER4";
    public const string KW_KEEP_ALPHA = "KEEP_ALPHA";
    public const string KW_BLEND_BACKGROUND = "BLEND_BACKGROUND";
    public const string KW_USE_FADE = "USE_FADE";
    public const string KW_USE_GHOSTS = "USE_GHOSTS";
    public const string KW_USE_DECO_OFFSET = "USE_DECO_OFFSET";
    public const string KW_USE_SHADOWS = "USE_SHADOWS";
    public const string KW_EXTRUDE_ALONG_NORMALS = "EXTRUDE_ALONG_NORMALS";
    public const string KW_EXTRUDE_ALONG_VIEW = "EXTRUDE_ALONG_VIEW";
    public const string KW_USE_PAINT_CUTOUT = "USE_PAINT_CUTOUT";

    // Pieces that the names of materials and objects are put together from.
    public const string MP_SHARED = "shared";
    public const string MP_DECORATION = "decoration_";
    public const string MP_PAINT = "_paint_";
    public const string MP_SHELL = "_shell";
    public const string MP_KNOBS = "knobs";
    public const string MP_TUBES_PINS = "tubespins";
    public const string MP_SURFACE = "_surface_";
    public const string MP_FLASHING = "_flashing";
    public const string MP_STENCIL = "_stencil";
    public const string MP_MARK = "_mark_";
    public const string MP_GLOW = "_glow_";
    public const string MP_GRAYSCALE = "_greyscale";
    public const string MP_GHOST = "_ghost";
    public const string MP_BAG = "_bag";

    /// <summary>The radius to which a flat surface counts as bent.</summary>
    public const float MAX_RADIUS = 1000000;

    /// <summary>The path of the skeleton inside a part's geometry.</summary>
    public const string SKELETON_NAME = "Rig/Skeleton";

    /// <summary>What a selected brick leaves in the stencil.</summary>
    public const float SELECTION_STENCIL_ID = 1;

    /// <summary>A sub-build with fewer bricks and steps than these is entered with the short transition.</summary>
    public const int BrickCountForLongInTransition = 10;
    public const int StepCountForLongInTransition = 5;
    public const float SmallTransitionTargetX = 0.25f;
    public const float SmallTransitionTargetY = 0.4f;

    // Parts of the view's height or width in the orthographic view.
    public const float ORTHO_MAX_PERCENTAGE_OF_SCREEN_HEIGHT_FOR_FRAME = 0.2f;
    public const float ORTHO_MIN_HORIZONTAL_SPACE_FOR_CHECKMARK = 0.2f;
    public const float ORTHO_MIN_HORIZONTAL_SPACE = 0.05f;
    public const float ORTHO_MIN_VERTICAL_SPACE = 0.05f;
    public const float ORTHO_FRAME_HORIZONTAL_SIZE = 0.3f;
    public const float ORTHO_FRAME_VERTICAL_SIZE = 0.2f;

    /// <summary>Seconds.</summary>
    public const float ORTHO_FADE_ANIMATION_DURATION = 0.8f;

    /// <summary>The parts of a brick's geometry that many bricks share.</summary>
    public static readonly IReadOnlyList<string> COMMON_PARTS_NAMES = ["Knobs", "Pins", "Tubes"];
}
