/*
 * Collects the builders of the display's parts and turns them into a screen canvas and a world
 * canvas for each loaded map. Parts register while the program starts, and the two prefab
 * functions run them in ascending order. When a map root appears, `HudCanvasSystem` adds the
 * display's states and two sources with their prefabs to it; the added sources in turn lead to
 * `BindCanvas`, which creates the instances. Removing the sources leads to `DestroyCanvas`.
 */
#include "battle/hud/hud_canvases.h"

#include "battle/hud/markers/screen_follower.h"
#include "content/pictures/game_sprites.h"
#include "framework/engine/entity_root.h"
#include "framework/entities/entity_registry.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/scenes/scene_request.h"
#include "platform/graphics/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/event_system.h"
#include "platform/ui/raycaster.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

using CanvasParts = std::multimap<int, HudCanvases::Build>;

// The map is created at the first call, so a part can register from the initialiser of a constant
// in another file, whichever file comes first. A multimap keeps parts with equal order side by
// side instead of dropping one.
CanvasParts& ScreenParts() {
  static CanvasParts parts;
  return parts;
}
CanvasParts& WorldParts() {
  static CanvasParts parts;
  return parts;
}

/// Creates the battle display when the map is loaded, and destroys it together with the map.
class HudCanvasSystem : public EntityLookup {
 public:
  using MapNode = NodeWith<MapRootComponent>;
  using CanvasNode = AnyOf<NodeWith<ScreenCanvasSource>, NodeWith<WorldCanvasSource>>;

  HudCanvasSystem() {
    OnLate<&HudCanvasSystem::SetUpDisplay>();  // late, because the canvases need the map's camera
    On<&HudCanvasSystem::TakeDownDisplay>();
    On<&HudCanvasSystem::BindCanvas>();
    On<&HudCanvasSystem::DestroyCanvas>();
  }

  void SetUpDisplay(ComponentAddedEvent&, MapNode& map) {
    map.Entity->AddComponentOf<HudStateTriple>([](HudStateTriple& states) {
      states.Machine.AddState<NodeWith<HudHiddenState>>();
      states.Machine.AddState<NodeWith<HudOpenState>>();
      states.Machine.AddState<NodeWith<HudReducedState>>();
    });
    // The prefab is set in the initialiser, because `BindCanvas` instantiates it in answer to the
    // added source.
    map.Entity->AddComponentOf<ScreenCanvasSource>([](auto& source) { source.Prefab = HudCanvases::ScreenPrefab(); });
    map.Entity->AddComponentOf<WorldCanvasSource>([](auto& source) { source.Prefab = HudCanvases::WorldPrefab(); });
    // Entities may have existed before the display, so each living one is told that it is ready
    // now.
    for (const auto& present : EntityRoot::Current().Registry().AllEntities()) {
      if (present->IsAlive()) ScheduleEventOfType<DisplayReadyEvent>(*present);
    }
  }
  // Takes the components away in the reverse order of `SetUpDisplay`, so the states outlast both
  // sources.
  void TakeDownDisplay(ComponentRemovedEvent&, MapNode& map) {
    map.Entity->RemoveComponentIfPresent<WorldCanvasSource>();
    map.Entity->RemoveComponentIfPresent<ScreenCanvasSource>();
    map.Entity->RemoveComponentIfPresent<HudStateTriple>();
  }

  void BindCanvas(ComponentAddedEvent&, CanvasNode map) {
    map.Visit([](auto& canvas) {
      HudCanvasSource& source = *canvas.Its;
      source.Instance = Object::Instantiate(source.Prefab);
      source.Instance->SetName(source.Prefab->Name());
      // Takes the camera that is the main one at this moment; a later change of the main camera
      // does not reach the canvas.
      source.Instance->GetComponent<Canvas>()->WorldCamera = Camera::Main();
    });
  }
  void DestroyCanvas(ComponentRemovedEvent&, CanvasNode map) {
    map.Visit([](auto& canvas) { Object::Destroy(canvas.Its->Instance); });
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, HudCanvasSystem);

}  // namespace

REGISTER(HudHiddenState);
REGISTER(HudOpenState);
REGISTER(HudReducedState);

// Returns true only so that a call can initialise a constant.
bool HudCanvases::OnScreen(Build build, int order) { return ScreenParts().emplace(order, build), true; }
bool HudCanvases::InWorld(Build build, int order) { return WorldParts().emplace(order, build), true; }

void HudCanvases::Discard(const Component& view) {
  const Ref<GameObject> object = view.GetGameObject();
  // Has to come before `Destroy`, while the behaviours on the object can still be notified.
  EntityBehaviour::NotifyDetachedOn(object);
  Object::Destroy(object);
}

Ref<GameObject> HudCanvases::ScreenPrefab() {
  return GameObject::Prefab("Hud", [](GameObject& canvas) {
    canvas.AddComponent<Canvas>();
    canvas.AddComponent<CanvasScaler>()->ReferenceResolution = {1920, 1080};
    canvas.AddComponent<CanvasScalerBootstrap>()->Registry = GameSprites::Registry();
    canvas.AddComponent<GraphicRaycaster>();
    canvas.AddComponent<EventSystem>()->SubmitsUnseen = false;
    for (auto [order, build] : ScreenParts()) build(canvas);
  });
}

Ref<GameObject> HudCanvases::WorldPrefab() {
  return GameObject::Prefab("WorldHud", [](GameObject& canvas) {
    canvas.AddComponent<Canvas>()->RenderMode = RenderMode::WorldSpace;
    const auto sprites = canvas.AddComponent<CanvasScalerBootstrap>();
    sprites->Registry = GameSprites::Registry();
    sprites->SetEnabled(false);  // disabled, because it would stretch the canvas over the screen
    Ui::Add<WorldCanvasComponent>(canvas, "Measure");
    Ui::OwnEntity(canvas);
    for (auto [order, build] : WorldParts()) build(canvas);
  });
}

}  // namespace game
