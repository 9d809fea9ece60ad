/*
 * Swaps a map's sky for a better one on machines that can afford it, and puts the old one back
 * later. When a map root is added, the system checks memory, quality and texture formats, then
 * requests the material by its path. Its arrival as a component on the map triggers the swap, and
 * the removal of that component undoes it. In between, the component itself holds the former sky.
 */
#include "render/scenery/high_quality_sky.h"

#include "framework/system.h"
#include "model/options/game_settings.h"
#include "model/scenes/scene_request.h"
#include "platform/graphics/graphics.h"
#include "platform/machine/system_info.h"

namespace game {

REGISTER(SkyMaterialComponent);

bool HighQualitySky::HighQualitySkyAllowed() {
  // Direct3D 9 needs more than 512 here, so exactly 512 is refused; other device types pass with
  // any amount.
  return *SystemInfo::GraphicsMemorySize > 512 || *SystemInfo::GraphicsDeviceType != GraphicsDeviceType::Direct3D9;
}

bool HighQualitySky::SupportsSkyFormats() {
  return SystemInfo::SupportsTextureFormat(static_cast<int>(TextureFormat::BC6H)) &&
         SystemInfo::SupportsTextureFormat(static_cast<int>(TextureFormat::BC7));
}

namespace {

/// Loads and shows the better sky of a map.
class SkyboxQualitySystem : public EntityLookup {
 public:
  struct MapNode : Node {
    Has<MapRootComponent> Map;
  };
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
    // Leaves the current sky alone if something else has replaced this one since, or if it was not
    // shown.
    if (IsShown(*map.Sky)) RenderSettings::Skybox = map.Sky->Former;
  }

 private:
  static bool IsShown(const SkyMaterialComponent& sky) {
    return sky.Asset && RenderSettings::Skybox->Pointer() == sky.Asset.Pointer();
  }
  static void Show(SkyMaterialComponent& sky) {
    // A second pass would store the new sky as its own predecessor, and the scene's sky would be
    // lost.
    if (IsShown(sky)) return;
    if (auto* material = dynamic_cast<Material*>(sky.Asset.Pointer())) {
      sky.Former = std::exchange(*RenderSettings::Skybox, Ref<Material>(material));
    } else {
      Debug::LogError("The sky of the map is not a material", sky.Asset);
    }
  }
};

INSTALL("EffectsInstaller.Install", 500, SkyboxQualitySystem);

}  // namespace
}  // namespace game
