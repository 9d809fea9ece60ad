#include "app/scene_request.h"
#include "battle/world/battle.h"
#include "content/load_progress.h"
#include "framework/system.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "ui/core/ui_tree.h"

namespace game {
namespace {

constexpr int SortingOrder = 100;  // in front of the menu

Ref<Image> AddBar(GameObject& screen) {
  return Ui::Add<Image>(screen, "Progress", [](Image& bar) {
    Ui::Place(*bar.GetGameObject(), {0.5f, 0.4f}, {0, 0}, {600, 12});
    bar.SetType(ImageType::Filled);
    bar.SetFillMethod(FillMethod::Horizontal);
    bar.SetFillAmount(0);
  });
}

void BuildLoadingScreen(GameObject& screen) {
  screen.AddComponent<Canvas>()->SortingOrder = SortingOrder;
  Ui::Add<Image>(screen, "Background", [](Image& background) { background.SetColor({0, 0, 0, 1}); });
  Ui::Place(*Ui::Label(screen, "Caption", "loadingBattle")->GetGameObject(), {0.5f, 0.5f}, {0, 0}, {600, 40});
  screen.AddComponent<LoadingScreenComponent>()->Bar = AddBar(screen);
  Ui::OwnEntity(screen);
}

struct LoadingScreenDueEvent : EcsEvent {};

/// Covers the window from the start of a battle until its map is there.
class LoadingScreenSystem : public EntityLookup {
 public:
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  struct MapNode : Node {
    Has<MapRootComponent> Root;
  };
  struct ScreenNode : Node {
    Has<LoadingScreenComponent> Screen;
  };

  LoadingScreenSystem() {
    On<&LoadingScreenSystem::AwaitRequests>();
    On<&LoadingScreenSystem::Show>();
    On<&LoadingScreenSystem::Hide<ComponentAddedEvent, MapNode>>();
    On<&LoadingScreenSystem::Hide<ComponentRemovedEvent, BattleNode>>();
  }

  /// The screen counts the bundles that are wanted when it appears, and the map comes behind the battle in its block.
  void AwaitRequests(ComponentAddedEvent&, BattleNode& battle) {
    NewEventOfType<LoadingScreenDueEvent>().AttachNode(battle).ScheduleDelayed(0);
  }
  void Show(LoadingScreenDueEvent&, BattleNode&, All<NodeList<MapNode>> maps) {
    if (maps.empty()) Object::DontDestroyOnLoad(GameObject::Create("LoadingScreen", BuildLoadingScreen));
  }
  template <class Event, class N>
  void Hide(Event&, N&, All<NodeList<ScreenNode>> screens) {
    for (ScreenNode& screen : screens) Object::Destroy(screen.Screen->GetGameObject());
  }
};
INSTALL("MenuExtrasInstaller.Install", 500, LoadingScreenSystem);

}  // namespace
}  // namespace game
