#include "account/notices/notice_panel.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "content/bundles/load_progress.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/scenes/scene_request.h"
#include "platform/ui/canvas.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

constexpr int SortingOrder = 100;  // in front of the menu

void BuildLoadingScreen(GameObject& screen) {
  screen.AddComponent<Canvas>()->SortingOrder = SortingOrder;
  screen.AddComponent<CanvasScaler>()->ReferenceResolution = {1920, 1080};
  UiSurface::Page(*Ui::Child(screen, "Background"));
  const Ref<Text> caption = Ui::Title(screen, "Caption", "loadingBattle");
  caption->SetAlignment(TextAnchor::MiddleCenter);
  Ui::Place(*caption->GetGameObject(), {0.5f, 0.85f}, {0, 0}, {800, 48});
  const Ref<NoticePanel> panel = NoticePanel::Build(screen);
  Ui::Place(*panel->GetGameObject(), {0.5f, 0.45f}, {0, 0}, {800, 480});
  screen.AddComponent<LoadingScreenComponent>()->ProgressChanged.AddListener(
      panel->GetComponent<DownloadProgressSource>(), &DownloadProgressSource::Report);
  Ui::OwnEntity(screen);
}

struct LoadingScreenDueEvent : EcsEvent {};
struct LoadingScreenOverEvent : EcsEvent {};

/// Covers the window from the start of a battle until the player's vehicle has appeared on the map.
class LoadingScreenSystem : public EntityLookup {
 public:
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  struct MapNode : Node {
    Has<MapRootComponent> Root;
  };
  struct OwnVehicleNode : Node {
    Has<DriveInputComponent> Driver;
    Has<PartsShownMarker> IsThere;
  };
  struct MapNoticeNode : Node {
    Has<SceneRequestComponent> Map;
    Has<NoticeLinesComponent> Lines;
  };
  struct ScreenNode : Node {
    Has<LoadingScreenComponent> Screen;
  };

  LoadingScreenSystem() {
    On<&LoadingScreenSystem::AwaitRequests>();
    On<&LoadingScreenSystem::Show>();
    On<&LoadingScreenSystem::AwaitVehicle>();
    On<&LoadingScreenSystem::EndWithVehicle>();
    On<&LoadingScreenSystem::Hide>();
  }

  /// Shows the screen a moment later, when the map's entity has arrived, too. The screen counts the bundles that are
  /// requested by then.
  void AwaitRequests(ComponentAddedEvent&, BattleNode& battle) {
    NewEventOfType<LoadingScreenDueEvent>().AttachNode(battle).ScheduleDelayed(0);
  }
  void Show(LoadingScreenDueEvent&, BattleNode& battle, All<NodeList<MapNode>> maps,
            All<Optional<MapNoticeNode>> notice) {
    if (!maps.empty()) return;
    const Ref<GameObject> screen = GameObject::Create("LoadingScreen", BuildLoadingScreen);
    Object::DontDestroyOnLoad(screen);
    const auto card = Injected<IEntityCards>()->ModelFor(notice ? *notice->Entity : *battle.Entity);
    screen->GetComponentInChildren<NoticePanel>()->ShowNotice(*battle.Entity, card);
  }
  /// Ends the screen without waiting for a vehicle if the player only watches.
  void AwaitVehicle(ComponentAddedEvent&, MapNode& map, All<NodeList<OwnVehicleNode>> vehicles) {
    EndAfter(vehicles.empty() ? LookOfSpectator : Settling, map);
  }
  void EndWithVehicle(ComponentAddedEvent&, OwnVehicleNode&, Each<All<MapNode>> map) { EndAfter(Settling, *map); }
  void Hide(AnyOf<When<LoadingScreenOverEvent, MapNode>, When<ComponentRemovedEvent, BattleNode>>,
            All<NodeList<ScreenNode>> screens) {
    for (ScreenNode& screen : screens) Object::Destroy(screen.Screen->GetGameObject());
  }

 private:
  static constexpr float Settling = 0.1f;      // seconds until the display is laid out
  static constexpr float LookOfSpectator = 2;  // seconds; gives a spectator's map time to appear

  void EndAfter(float seconds, MapNode& map) {
    NewEventOfType<LoadingScreenOverEvent>().AttachNode(map).ScheduleDelayed(seconds);
  }
};
INSTALL("MenuExtrasInstaller.Install", 500, LoadingScreenSystem);

}  // namespace
}  // namespace game
