using System.Collections;
using System.Diagnostics;
using System.Globalization;
using Engine;
using Engine.Objects;
using Foundation.Logging;
using InstructionsLibrary.Bricks;
using ModelToolkit.Assets;
using ModelToolkit.Drafts;
using ModelToolkit.Model;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using Newtonsoft.Json;

namespace ModelToolkit.Generator;

/// <summary>Where models come from.</summary>
public sealed class ModelGeneratorConfiguration
{
    public LoadMethod BootstrapLoadMethod { get; set; } = LoadMethod.WEB;
    public LoadMethod ModelResourcesLoadMethod { get; set; } = LoadMethod.WEB;
    public ServiceBackend ServiceEnvironment { get; set; } = ServiceBackend.PRODUCTION;
    public bool UseRevisions { get; set; } = true;
    public string? OfflineConfigPath { get; set; }

    /// <summary>Without one, only content that needs no access keys can be loaded.</summary>
    public IZorvOstrelService? OstrelService { get; set; }
}

/// <summary>Turns a model's file into a model in the scene.</summary>
public sealed class ModelGenerator : ZEKOApplication
{
    private const string LogName = "ModelSDK.ModelGenerator";

    /// <summary>Milliseconds of a frame that building may take; a single brick takes far less.</summary>
    private const double BuildingTime = 8;

    /// <summary>In seconds.</summary>
    private const int KeyTimeout = 15;

    static ModelGenerator() => StaticState.Cleared += static () => SceneMap.Clear();

    public override string AppName => "ModelSDK";

    /// <summary>What shows each brick of the model that was built last.</summary>
    public static Dictionary<Brick, SceneObject> SceneMap { get; } = [];

    public void Initialize(ModelGeneratorConfiguration config, Action<bool>? status)
    {
        provider = new ModelGeneratorAssetProvider(
            config.BootstrapLoadMethod, config.ModelResourcesLoadMethod,
            config.ServiceEnvironment == ServiceBackend.PROTECTED ? null : new BundleManifest(),
            new(config.ServiceEnvironment), config.UseRevisions,
            config.OstrelService ?? new ZorvOstrelService(KeyTimeout, new NoContentKeys()));
        BrickGeometryAsset.OffsetDecorationSurfaces = BrickGeometryAsset.ScaleDownBricks = false;
        if (config.ModelResourcesLoadMethod == LoadMethod.WEB) LoadConfiguration(status, config);
        else status?.Invoke(true);
    }

    /// <summary>Asks where the services are.</summary>
    public void LoadConfiguration(Action<bool>? status, ModelGeneratorConfiguration config)
    {
        if (provider!.ConfigurationAsset("en-us", "", config.OfflineConfigPath ?? "", LoadMethod.NONE) is not { } asset)
        {
            status?.Invoke(false);
            return;
        }
        RequestOperator.Instance.ScheduleSingle(asset,
            (result, _) => status?.Invoke(result == EntityStatus.Complete && TryReadConfiguration((JsonAsset)asset)), 1);
    }

    public void ReadConfiguration(JsonAsset asset)
    {
        foreach (var service in JsonConvert.DeserializeObject<ConfigurationContainer>(asset.JsonText!)?.configuration?.zorvservices ?? [])
            if (Enum.TryParse<ServiceBackend>(service.environment, ignoreCase: true, out var environment))
                provider!.Endpoints.AddService(environment, service.url);
    }

    /// <summary>A model that is not loaded yet, from its text or else from its address.</summary>
    public ModelDraft MakeModel(LoadMethod loadMethod, string? qbxfString, string qbxfUrl, string skuId, string vxId,
        bool interruptOnFail) =>
        string.IsNullOrEmpty(qbxfString)
            ? new(provider!, loadMethod, qbxfUrl, skuId, vxId, interruptOnFail)
            : new(provider!, qbxfString, interruptOnFail: true);

    /// <summary>Loads the model and builds it, a little in each frame.</summary>
    public void DownloadAndBuildModel(ModelDraft modelDraft, Action<SceneObject?, ModelErrorLoadCode> callback, bool buildCollisionVolumes)
    {
        SceneMap.Clear();
        // While it loads, models that are destroyed must leave the bundles that it needs, too.
        CompoundEntityTracker.Instance.Register(modelDraft, null, unloadRecipes: true, registerSingleInstance: false);
        RequestOperator.Instance.ScheduleSingle(modelDraft, (status, _) =>
        {
            CompoundEntityTracker.Instance.Remove(modelDraft); // from now on its construction is registered
            if (status == EntityStatus.Complete)
            {
                Run(Build());
                return;
            }
            modelDraft.CacheFailedAssets();
            callback(null, modelDraft.ErrorCode);
        }, 1);

        IEnumerator Build()
        {
            var construction = new Construction(modelDraft, buildCollisionVolumes, "Model", registerInstance: true);
            do
            {
                var began = Stopwatch.GetTimestamp();
                while (construction.Advance() && Stopwatch.GetElapsedTime(began).TotalMilliseconds < BuildingTime) { }
                if (!construction.IsDone) yield return null;
            } while (!construction.IsDone);
            callback(construction.Root, construction.ErrorCode);
        }
    }

    /// <summary>Builds a loaded model within the call.</summary>
    /// <param name="registerInstance">The model's bundles go when the model is destroyed.</param>
    public static (SceneObject? Root, ModelErrorLoadCode Code) BuildModel(ModelDraft modelDraft, bool buildCollisionVolumes, string name,
        bool registerInstance)
    {
        var construction = new Construction(modelDraft, buildCollisionVolumes, name, registerInstance);
        while (construction.Advance()) { }
        return (construction.Root, construction.ErrorCode);
    }

    private bool TryReadConfiguration(JsonAsset asset)
    {
        try
        {
            ReadConfiguration(asset);
            return true;
        }
        catch (Exception error) when (error is JsonException or NullReferenceException)
        {
            ZEKOLogger.LogWarning(LogName, $"The configuration cannot be read: {error.Message}");
            return false;
        }
    }

    /// <summary>A model that grows brick by brick.</summary>
    private sealed class Construction
    {
        private readonly IEnumerator<KeyValuePair<Brick, BrickDraft?>> bricks;
        private readonly ModelDraft draft;
        private readonly bool hasVolumes, isRegistered;
        private int count;

        public Construction(ModelDraft draft, bool buildCollisionVolumes, string name, bool registerInstance)
        {
            (this.draft, hasVolumes, isRegistered) = (draft, buildCollisionVolumes, registerInstance);
            Root = new(name);
            if (isRegistered) CompoundEntityTracker.Instance.Register(draft, null, unloadRecipes: true, registerSingleInstance: false);
            bricks = draft.BricksMap.GetEnumerator();
        }

        public SceneObject? Root { get; private set; }
        public ModelErrorLoadCode ErrorCode { get; private set; }
        public bool IsDone { get; private set; }

        /// <summary>Adds the next brick; false when there is none left or one has failed.</summary>
        public bool Advance()
        {
            try { IsDone = !AddNext(); }
            catch (Exception error)
            {
                ZEKOLogger.LogWarning(LogName, $"Exception caught in Base -> {error}");
                Root?.Destroy();
                (Root, ErrorCode, IsDone) = (null, ModelErrorLoadCode.Unknown, true);
            }
            return !IsDone;
        }

        private bool AddNext()
        {
            if (!bricks.MoveNext())
            {
                if (isRegistered) CompoundEntityTracker.Instance.Rebind(draft, Root!, unloadAssets: true);
                return false;
            }
            var (brick, ofBrick) = bricks.Current;
            var id = brick.Design.Id.ToString(CultureInfo.InvariantCulture);
            if (ofBrick is null)
            {
                ZEKOLogger.LogWarning(LogName, $"Could not locate brick draft '{id}' for brick ID ->");
                return true;
            }
            var made = new SceneObject($"{id}-{count}").Add<SceneBrick>();
            SceneMap[brick] = made.Object;
            if (!made.Setup(ofBrick, brick, useFirstPart: true, useDefaultGeometry: false, hasVolumes))
            {
                // There will be no finished model with which the draft could be released.
                if (isRegistered) CompoundEntityTracker.Instance.Remove(draft);
                made.Object.Destroy();
                ErrorCode = ModelErrorLoadCode.InconsistentData;
                return false;
            }
            if (count == 0) TransformData.FromTransform(made.Place).ApplyToTransform(Root!.Place);
            made.Object.MoveUnderInPlace(Root);
            count++;
            return true;
        }
    }
}
