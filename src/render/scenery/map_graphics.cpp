/*
 * Carries the player's graphics settings over to maps, shaders and option components. A coming map
 * refreshes the marker options and the shader level; once the map root is added, details are built
 * and marked objects are hidden if the options say so. The shader level travels through a
 * component: one handler writes it, and another reacts to its arrival by setting the global limit.
 * Custom effect flags go the opposite way, from the options into the settings. Handlers that use
 * the settings do nothing while there are none.
 */
#include "render/scenery/map_graphics.h"

#include "framework/system.h"
#include "model/options/game_settings.h"
#include "model/options/graphics_flags.h"
#include "model/options/option_events.h"
#include "model/scenes/scene_request.h"
#include "platform/graphics/graphics.h"
#include "render/scenery/detail_scatter.h"
#include "render/scenery/render_markers.h"
#include "render/shadows/shadow_caster_copies.h"

namespace game {

namespace {

/// Applies the player's graphics settings to each map.
class MapGraphicsSystem : public EntityLookup {
 public:
  struct MapNode : Node {
    Has<MapRootComponent> Map;
  };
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
    OnLate<&MapGraphicsSystem::ApplyDetailSettings>();  // late, because the map then has its camera
    On<&MapGraphicsSystem::ApplyMaximumLod>();
    OnLate<&MapGraphicsSystem::StoreCustomEffects>();  // late, because the settings are read by then
    On<&MapGraphicsSystem::StoreCustomEffectsChange>();
    On<&MapGraphicsSystem::ReadMarkerOptions>();
    On<&MapGraphicsSystem::ReadMaximumLod>();
    OnLate<&MapGraphicsSystem::ReadFirstLod>();
    On<&MapGraphicsSystem::ApplyRenderMarkers>();
  }

  void ApplyDetailSettings(ComponentAddedEvent&, MapNode& map) {
    const auto& settings = *GameSettings::Instance;
    if (!settings) return;
    GameObject& root = *map.Map->Root;
    // At 0.1 or less no details are built, but the component for shadow casters below is still
    // added.
    if (settings->DetailDistance > 0.1f) {
      for (const Ref<DetailScatter>& scatter : root.GetComponentsInChildren<DetailScatter>()) {
        scatter->ApplySettings(settings->DetailDistance, settings->DetailParamA, settings->DetailParamB,
                               settings->DetailParamC);
        scatter->Build();
        // Runs after the build, because it reaches only the renderers that exist at this moment.
        SetShadowCasting(*scatter->GetGameObject(), settings->DetailShadows ? ShadowCasting::On : ShadowCasting::Off);
      }
    }
    root.AddComponent<ShadowCasterCopies>();
  }

  void ApplyMaximumLod(ComponentAddedEvent&, LodNode& options) { Shader::GlobalMaximumLod = options.Lod->Level; }

  void StoreCustomEffects(ComponentAddedEvent&, SwitchesNode& options) { StoreEffects(*options.Flags); }
  void StoreCustomEffectsChange(OptionComponentChangedEvent<GraphicsFlags>&, SwitchesNode& options) {
    StoreEffects(*options.Flags);
  }

  /// Marked objects of a map are decoration, which the settings can hide.
  void ReadMarkerOptions(ComponentAddedEvent&, ComingMapNode&, All<MarkersNode> options) {
    const auto& settings = *GameSettings::Instance;
    if (!settings) return;
    // ApplyRenderMarkers reads these copies, not the settings, so they must be current before the
    // map root is added.
    options->Markers->MarkedRenderersOn = settings->DecorationObjects;
    options->Markers->MarkerValue = settings->DecorationShadows;
  }

  void ReadMaximumLod(ComponentAddedEvent& added, ComingMapNode&, All<MarkersNode> options) {
    ReadFirstLod(added, *options);
  }
  // Serves both the first setup, when the marker component appears, and each coming map through
  // ReadMaximumLod.
  void ReadFirstLod(ComponentAddedEvent&, MarkersNode& options) {
    constexpr int lodPerQuality = 100;
    const auto& settings = *GameSettings::Instance;
    if (!settings) return;
    // The component is replaced, because the shaders read the level only when a component is added.
    options.Entity->RemoveComponentIfPresent<MaxLodSetting>();
    // Quality index 0 gives level 100 and index 2 gives 300. Adding the component is what sets off
    // ApplyMaximumLod.
    options.Entity->AddComponentOf<MaxLodSetting>(
        [&](auto& lod) { lod.Level = lodPerQuality * (settings->QualityLevelIndex + 1); });
  }

  void ApplyRenderMarkers(ComponentAddedEvent&, MapNode& map, All<MarkersNode> options) {
    const Ref<Transform> root = map.Map->Root->GetTransform();
    // Marked objects are switched off here, not on; with the option on they keep the state they
    // have.
    if (!options->Markers->MarkedRenderersOn) RenderMarkerUtil::DisableMarked(root);
    if (root->GetComponent<RenderMarkerSettings>())
      RenderMarkerUtil::SetMarkerValue(root, options->Markers->MarkerValue);
  }

 private:
  // Writes into the settings instead of reading from them. It copies all six flags each time, so a
  // single changed flag needs no handling of its own.
  static void StoreEffects(const GraphicsFlags& flags) {
    const auto& settings = *GameSettings::Instance;
    if (!settings) return;
    settings->CustomGraphics = flags.Custom;
    settings->CustomEffect1 = flags.Occlusion;
    settings->CustomEffect2 = flags.Glow;
    settings->CustomEffect3 = flags.Fringe;
    settings->CustomEffect4 = flags.Grain;
    settings->CustomEffect5 = flags.Vignette;
  }
  static void SetShadowCasting(const GameObject& root, int mode) {
    for (const Ref<Renderer>& renderer : root.GetComponentsInChildren<Renderer>()) renderer->ShadowCastingMode = mode;
  }
};

INSTALL("EffectsInstaller.Install", 500, MapGraphicsSystem);

}  // namespace
}  // namespace game
