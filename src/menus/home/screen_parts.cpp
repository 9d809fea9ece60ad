#include "menus/home/screen_parts.h"

#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/home/notice_indicator.h"
#include "menus/navigation/menu_navigation.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/rewards/reveal_panels.h"
#include "menus/rooms/battle_room_settings.h"
#include "menus/rooms/roster_rows.h"
#include "platform/animation/animator.h"
#include "platform/ui/linear_layout_group.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/layout/object_pair.h"
#include "ui/menu/menu_scene.h"

namespace game {
namespace {

using RoomNode = NodeWith<RoomSettingsComponent>;

class ScreenBindingSystem : public EntityLookup {
 public:
  ScreenBindingSystem() {
    On<&ScreenBindingSystem::Bind>();
    On<&ScreenBindingSystem::Release>();
    On<&ScreenBindingSystem::EmptyContainer>();
  }

  void Bind(ComponentAddedEvent&, MenuEntity& menu) {
    const auto parts = menu.Find<ScreenParts>();
    if (!parts) return;
    Unbind(*parts);
    parts->PartsRoot->GetComponent<EntityBehaviour>()->AttachEntity(CreateEntity("ScreenParts"));
    parts->BoundChild->GetComponent<EntityBehaviour>()->AttachEntity(CreateEntity("ScreenPartsChild"));
  }
  void Release(ComponentRemovedEvent&, MenuEntity& menu) {
    if (const auto parts = menu.Find<ScreenParts>()) Unbind(*parts);
  }
  void EmptyContainer(ComponentRemovedEvent&, RoomNode&, TheMenu menu) {
    const auto parts = menu->Find<ScreenParts>();
    if (parts && parts->Container) SceneObjectUtil::DestroyChildren(parts->Container->GetTransform());
  }

 private:
  static void Unbind(const ScreenParts& parts) {
    for (const auto& part : {parts.BoundChild, parts.PartsRoot}) {
      const auto holder = part ? part->GetComponent<EntityBehaviour>() : nullptr;
      if (holder && holder->Entity) holder->DeleteEntity();
    }
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ScreenBindingSystem);

void AddScreenParts(MenuScene& scene) { BuildScreenParts(*scene.Panels); }
MENU_PART(500, AddScreenParts);

}  // namespace

Ref<ScreenParts> BuildScreenParts(GameObject& parent) {
  return Ui::Add<ScreenParts>(parent, "Corner", [](ScreenParts& parts) {
    GameObject& root = *(parts.PartsRoot = parts.GetGameObject());
    Ui::Place(root, {1, 0}, {-928, 28}, {360, 40});  // in the footer, left of the play panel and its buttons
    root.AddComponent<HorizontalLayoutGroup>();
    root.AddComponent<EntityBehaviour>();
    root.AddComponent<RoomPairMarker>();
    auto pair = root.AddComponent<ObjectPair>();
    pair->First = EntityEvents::AddButton<MenuNavigationOpenPlayersEvent>(root, "FindPlayers", "playersFindOthers")
                      ->GetGameObject();
    pair->Second = Ui::HiddenLabel(root, "InRoom", "roomJoined")->GetGameObject();
    parts.BoundChild = Ui::Label(root, "Rewards", "panelsRewardsWait")->GetGameObject();
    parts.BoundChild->AddComponent<EntityBehaviour>();
    parts.BoundChild->AddComponent<NoticeIndicator>()->Animator = StagedRevealPanel::MakeStage(*parts.BoundChild);
  });
}

}  // namespace game
