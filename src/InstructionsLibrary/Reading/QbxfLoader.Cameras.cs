/*
 * Reads the file's shared cameras into loaded, and the camera settings that an element such as a
 * sub-build carries itself. ReadBICamera looks up a shared camera by reference, so ReadCameras has
 * to run first.
 */
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Reading;

internal partial class QbxfLoader
{
    private void ReadCameras(Element root)
    {
        foreach (var element in root.Child("Cameras").ChildrenNamed("Camera"))
        {
            var camera = loaded.AddCamera(ReadId(element));
            camera.Name = element.ReadString("name");
            camera.Distance = element.ReadFloat("distance");
            camera.Transformation = element.ReadTransformation();
            camera.Orthographic = element.ReadBoolean("orthographic");
            camera.OrthographicSize = element.ReadFloat("orthographicSize");
            camera.HorizontalFieldOfView = element.ReadFloat("fieldOfView");
            if (grammar.CameraScalesAreFactors) camera.ScaleFactor = element.ReadOptionalFloat("cameraScaleFactor");
        }
    }

    /// <summary>
    /// The caller's defaultType applies where the element names no type. ScaleFactor is null if the
    /// grammar has no such scales or the attribute is missing; a percentage is brought to a factor,
    /// so 150 becomes 1.5.
    /// </summary>
    private BICamera ReadBICamera(Element element, BICamera.Type defaultType) => new()
    {
        CustomCamera = loaded.GetCamera(ReadReference(element, "cameraRef")),
        CameraType = element.ReadBICameraType("cameraType") ?? defaultType,
        FocusPoint = element.ReadVector3("cameraFocusPoint"),
        CameraDistance = element.ReadFloat("cameraDistance"),
        ScaleFactor = !grammar.ViewCameraScales ? null
            : grammar.CameraScalesAreFactors ? element.ReadOptionalFloat("cameraScaleFactor")
            : element.ReadOptionalInt("cameraScaleFactor") / 100f, // once a percentage
    };
}
