/*
 * Turns orders for models into downloads and builds by a ModelGenerator that sits on the same
 * object. CreateInstance copies the template, Created finds the generator and hooks up the state,
 * and the outcome of Initialize then sets that state. PlaceModelOrder works only in the
 * InitSuccess state: it makes a draft and hands it over to be built. The state is static, so all
 * instances share it until StaticState.Cleared puts it back to Awake.
 */
using Engine;
using Engine.Content;
using Engine.Objects;
using Foundation.Logging;
using InstructionsLibrary.Instructions;
using ModelToolkit.Assets;
using ModelToolkit.Drafts;
using ModelToolkit.Model;
using ModelToolkit.Providers;

namespace ModelToolkit.Generator;

/// <summary>Takes orders for models. It lives on when scenes change.</summary>
public sealed class ModelGeneratorService : Component
{
    private const string TemplateName = "ModelSDK/ZEKOModelGenerator", ExampleConfiguration = "Base_ExampleConfig";

    private static ServiceState _state;
    private Action<bool>? _onBaseInitialized;

    static ModelGeneratorService() => StaticState.Cleared += static () => _state = ServiceState.Awake;

    private enum ServiceState { Awake, InitSuccess, InitFail }

    public ModelGenerator ModelGenerator { get; private set; } = null!;

    /// <summary>The service's answer comes at once or later; orders count from then on.</summary>
    public static ModelGeneratorService CreateInstance(ModelGeneratorConfiguration config, Action<bool>? initSuccess)
    {
        config.OfflineConfigPath ??= ExampleConfiguration;
        var service = Packaged.Load<Template>(TemplateName)!.Copy<ModelGeneratorService>();
        // Created must have run by now, as it sets the ModelGenerator used next. Its own handler
        // was added first and so runs before this one, which lets initSuccess place orders
        // already.
        service._onBaseInitialized += initSuccess;
        service.ModelGenerator.Initialize(config, service._onBaseInitialized);
        return service;
    }

    public void PlaceModelOrder(ModelOrder order)
    {
        // An order that comes too early or after a failed start is dropped: neither callback is
        // called, and it is not kept for later.
        if (_state != ServiceState.InitSuccess)
        {
            ZEKOLogger.LogWarning("ModelSDK.ModelGeneratorService", "ModelGenerator not initialized!");
            return;
        }
        var draft = ModelGenerator.MakeModel(order.Method, order.Qbxf, order.Url, order.SkuId, order.VxId, order.InterruptModelOnFail);
        ModelGenerator.DownloadAndBuildModel(draft, (model, code) =>
        {
            // After a failure the model is destroyed before the callback gets it, so callers have
            // to go by the code.
            if (code != ModelErrorLoadCode.None) model.ZEKODestroy(unloadAssets: true, destroyAll: true);
            order.FinishedModelCallback?.Invoke(model, code);
        }, order.BuildCollisionVolumes);
        order.FinishedDraftCallback?.Invoke(draft);
    }

    public void CancelModelOrders() => RequestOperator.Instance.StopDownloads();

    public void TearDown() => Object.Destroy();

    protected override void Created()
    {
        Scenes.Keep(Object);
        ModelGenerator = Get<ModelGenerator>()!;
        _onBaseInitialized += success => _state = success ? ServiceState.InitSuccess : ServiceState.InitFail;
    }

    /// <summary>A model that is wanted. Its text counts before its address.</summary>
    public sealed class ModelOrder
    {
        public string Url { get; set; } = "";
        public LoadMethod Method { get; set; }
        public string? Qbxf { get; set; }
        public string SkuId { get; set; } = "";
        public string VxId { get; set; } = "";
        public bool InterruptModelOnFail { get; set; } = true;
        public bool BuildCollisionVolumes { get; set; }
        public Action<SceneObject?, ModelErrorLoadCode>? FinishedModelCallback { get; set; }
        public Action<ModelDraft>? FinishedDraftCallback { get; set; }
        public SubBuild? SubBuild { get; set; }
    }

    [Template(TemplateName)]
    private static class Generator
    {
        private static SceneObject Make()
        {
            var made = new SceneObject("ZEKOModelGenerator");
            made.Add<ModelGenerator>();
            // Comes after the generator, which Created looks up on this object.
            made.Add<ModelGeneratorService>();
            return made;
        }
    }
}
