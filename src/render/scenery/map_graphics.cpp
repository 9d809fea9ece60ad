#include "render/scenery/map_graphics.h"

#include "framework/system.h"
#include "model/options/game_settings.h"
#include "model/options/graphics_flags.h"
#include "model/options/option_events.h"
#include "model/scenes/scene_request.h"
#include "platform/graphics/graphics.h"
#include "platform/machine/input.h"
#include "platform/machine/system_info.h"
#include "render/scenery/detail_scatter.h"
#include "render/scenery/render_markers.h"
#include "render/shadows/shadow_caster_copies.h"

namespace game {

REGISTER(SkyMaterialComponent);

bool HighQualitySky::HighQualitySkyAllowed() {
  return *SystemInfo::GraphicsMemorySize > 512 || *SystemInfo::GraphicsDeviceType != GraphicsDeviceType::Direct3D9;
}

bool HighQualitySky::SupportsSkyFormats() {
  return SystemInfo::SupportsTextureFormat(static_cast<int>(TextureFormat::BC6H)) &&
         SystemInfo::SupportsTextureFormat(static_cast<int>(TextureFormat::BC7));
}

void TaggedShadowCasters::CreateShadowTwins() {
  OrderedSet<Ref<MeshRenderer>> sources;
  for (const Ref<GameObject>& tagged : GameObject::FindGameObjectsWithTag(CasterTag)) {
    for (const Ref<MeshRenderer>& renderer : tagged->GetComponentsInChildren<MeshRenderer>()) sources.Add(renderer);
  }
  for (const Ref<MeshRenderer>& source : sources) {
    Ref<MeshFilter> filter = source->GetComponent<MeshFilter>();
    if (!source->Enabled || !filter) continue;
    source->GetGameObject()->Child("Shadow twin", [&](GameObject& twin) {
      twin.AddComponent<MeshFilter>()->SetSharedMesh(filter->SharedMesh());
      Ref<MeshRenderer> renderer = twin.AddComponent<MeshRenderer>();
      renderer->ShadowCastingMode = ShadowCasting::ShadowsOnly;
      renderer->SetSharedMaterials(source->SharedMaterials());
    });
  }
}

void TaggedShadowCasters::UpdateLodKey() {
  if (Input::GetKeyDown(KeyCode::L)) LowLodMode = !*LowLodMode;
  Shader::GlobalMaximumLod = *LowLodMode ? 100 : 500;
}

namespace {

struct MapNode : Node {
  Has<MapRootComponent> Map;
};

/// Applies what the player chose for the graphics to each map.
class MapGraphicsSystem : public EntityLookup {
 public:
  struct LodNode : Node {
    Has<MaxLodSetting> Lod;
  };
  struct SwitchesNode : Node {
    Has<GraphicsFlags> Flags;
  };
  struct MarkersNode : Node {
    Has<MapRenderMarkerSettings> Markers;
  };
  struct ComingMapNode : Node {
    Has<SceneRequestComponent> Scene;
  };

  MapGraphicsSystem() {
    OnLate<&MapGraphicsSystem::ApplyDetailSettings>();  // the map has its camera by then
    On<&MapGraphicsSystem::ApplyMaximumLod>();
    OnLate<&MapGraphicsSystem::StoreCustomEffects<ComponentAddedEvent>>();  // they were read by then
    On<&MapGraphicsSystem::StoreCustomEffects<OptionComponentChangedEvent<GraphicsFlags>>>();
    On<&MapGraphicsSystem::ReadMarkerOptions>();
    On<&MapGraphicsSystem::ReadMaximumLod>();
    OnLate<&MapGraphicsSystem::ReadFirstLod>();
    On<&MapGraphicsSystem::ApplyRenderMarkers>();
  }

  void ApplyDetailSettings(ComponentAddedEvent&, MapNode& map) {
    const auto& settings = *GameSettings::Instance;
    if (!settings) return;
    GameObject& root = *map.Map->Root;
    if (settings->DetailDistance > 0.1f) {
      for (const Ref<DetailScatter>& scatter : root.GetComponentsInChildren<DetailScatter>()) {
        scatter->ApplySettings(settings->DetailDistance, settings->DetailParamA, settings->DetailParamB,
                               settings->DetailParamC);
        scatter->Build();
        SetShadowCasting(*scatter->GetGameObject(), settings->DetailShadows ? ShadowCasting::On : ShadowCasting::Off);
      }
    }
    root.AddComponent<ShadowCasterCopies>();
  }

  void ApplyMaximumLod(ComponentAddedEvent&, LodNode& options) { Shader::GlobalMaximumLod = options.Lod->Level; }

  template <class E>
  void StoreCustomEffects(E&, SwitchesNode& options) {
    const auto& settings = *GameSettings::Instance;
    if (!settings) return;
    const GraphicsFlags& flags = *options.Flags;
    settings->CustomGraphics = flags.Custom;
    settings->CustomEffect1 = flags.Occlusion;
    settings->CustomEffect2 = flags.Glow;
    settings->CustomEffect3 = flags.Fringe;
    settings->CustomEffect4 = flags.Grain;
    settings->CustomEffect5 = flags.Vignette;
  }

  /// What a map marks is decoration.
  void ReadMarkerOptions(ComponentAddedEvent&, ComingMapNode&, All<MarkersNode> options) {
    const auto& settings = *GameSettings::Instance;
    if (!settings) return;
    options->Markers->MarkedRenderersOn = settings->DecorationObjects;
    options->Markers->MarkerValue = settings->DecorationShadows;
  }

  void ReadMaximumLod(ComponentAddedEvent& added, ComingMapNode&, All<MarkersNode> options) {
    ReadFirstLod(added, *options);
  }
  void ReadFirstLod(ComponentAddedEvent&, MarkersNode& options) {
    constexpr int lodPerQuality = 100;
    const auto& settings = *GameSettings::Instance;
    if (!settings) return;
    options.Entity->RemoveComponentIfPresent<MaxLodSetting>();  // the shaders take it when it arrives
    options.Entity->AddComponentOf<MaxLodSetting>(
        [&](auto& lod) { lod.Level = lodPerQuality * (settings->QualityLevelIndex + 1); });
  }

  void ApplyRenderMarkers(ComponentAddedEvent&, MapNode& map, All<MarkersNode> options) {
    const Ref<Transform> root = map.Map->Root->GetTransform();
    if (!options->Markers->MarkedRenderersOn) RenderMarkerUtil::DisableMarked(root);
    if (root->GetComponent<RenderMarkerSettings>())
      RenderMarkerUtil::SetMarkerValue(root, options->Markers->MarkerValue);
  }

 private:
  static void SetShadowCasting(const GameObject& root, int mode) {
    for (const Ref<Renderer>& renderer : root.GetComponentsInChildren<Renderer>()) renderer->ShadowCastingMode = mode;
  }
};

/// Fetches the better sky of a map, and shows it.
class SkyboxQualitySystem : public EntityLookup {
 public:
  struct SkyNode : Node {
    Has<HighQualitySky> Sky;
  };
  struct LoadedNode : Node {
    Has<SkyMaterialComponent> Sky;
  };

  SkyboxQualitySystem() {
    On<&SkyboxQualitySystem::RequestSkybox>();
    On<&SkyboxQualitySystem::ApplyLoadedSkybox>();
    On<&SkyboxQualitySystem::RestoreSkybox>();
  }

  void RequestSkybox(ComponentAddedEvent&, MapNode& map, Self<Optional<LoadedNode>> loaded, All<SkyNode> offered) {
    const auto& settings = *GameSettings::Instance;
    if (!HighQualitySky::HighQualitySkyAllowed() || !settings) return;
    if (settings->QualityLevelIndex <= 1 || !HighQualitySky::SupportsSkyFormats()) return;
    if (loaded) return Show(*loaded->Sky);
    OwnedAssetRequest request;
    request.Name = offered->Sky->Path;
    request.ComponentType = &ClassOf<SkyMaterialComponent>();
    ScheduleEventOnNode(request, map);
  }

  void ApplyLoadedSkybox(ComponentAddedEvent&, LoadedNode& map) { Show(*map.Sky); }
  void RestoreSkybox(ComponentRemovedEvent&, LoadedNode& map) {
    if (IsShown(*map.Sky)) RenderSettings::Skybox = map.Sky->Former;
  }

 private:
  static bool IsShown(const SkyMaterialComponent& sky) {
    return sky.Asset && RenderSettings::Skybox->Pointer() == sky.Asset.Pointer();
  }
  static void Show(SkyMaterialComponent& sky) {
    if (IsShown(sky)) return;
    if (auto* material = dynamic_cast<Material*>(sky.Asset.Pointer())) {
      sky.Former = std::exchange(*RenderSettings::Skybox, Ref<Material>(material));
    } else {
      Debug::LogError("The sky of the map is no material", sky.Asset);
    }
  }
};

INSTALL("EffectsInstaller.Install", 500, MapGraphicsSystem);
INSTALL("EffectsInstaller.Install", 500, SkyboxQualitySystem);

}  // namespace
}  // namespace game
