/*
 * Builds two buttons that share a place, one to find players and one back to the room, and a note
 * about rewards in the footer. BuildScreenParts creates the objects, then AddScreenParts decides
 * which object gives way to which others. ScreenBindingSystem gives the root and the note an
 * entity when the menu gets its parts, and deletes both when the parts go. It reaches them through
 * the EntityBehaviour that the building code puts on both objects, so the two sides must stay in
 * step.
 */
#include "menus/home/screen_parts.h"

#include <algorithm>

#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/home/menu_navigation.h"
#include "menus/home/notice_indicator.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/play/play_panel.h"
#include "menus/results/reveal_panels.h"
#include "menus/rooms/roster_rows.h"
#include "model/rooms/battle_room_settings.h"
#include "platform/animation/animator.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/layout/object_pair.h"
#include "ui/layout/visibility.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/footer_areas.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"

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
    // Entities from an earlier binding are deleted first, because attaching new ones would leave
    // the old ones without an object.
    Unbind(*parts);
    parts->PartsRoot->GetComponent<EntityBehaviour>()->AttachEntity(CreateEntity("ScreenParts"));
    parts->BoundChild->GetComponent<EntityBehaviour>()->AttachEntity(CreateEntity("ScreenPartsChild"));
  }
  void Release(ComponentRemovedEvent&, MenuEntity& menu) {
    if (const auto parts = menu.Find<ScreenParts>()) Unbind(*parts);
  }
  // The room's settings leave with the room, so their removal is the signal to clear what was
  // shown for it. The parts themselves stay, because they belong to the menu.
  void EmptyContainer(ComponentRemovedEvent&, RoomNode&, TheMenu menu) {
    const auto parts = menu->Find<ScreenParts>();
    if (parts && parts->Container) SceneObjectUtil::DestroyChildren(parts->Container->GetTransform());
  }

 private:
  // Skips a missing object, one without an EntityBehaviour and one without an entity, so it can
  // run before the first binding.
  static void Unbind(const ScreenParts& parts) {
    for (const auto& part : {parts.BoundChild, parts.PartsRoot}) {
      const auto holder = part ? part->GetComponent<EntityBehaviour>() : nullptr;
      if (holder && holder->Entity) holder->DeleteEntity();
    }
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ScreenBindingSystem);

/// Hides its object while one of `Others` is visible, because they share the same place.
class GivesWay : public Behaviour {
 public:
  // ActiveSelf looks at the object alone, so one that is on inside a hidden parent still counts as
  // visible. With an empty list the object is shown, because none_of is true for an empty range.
  // Update has to keep running while the object is hidden, or it could not show the object again.
  std::vector<Ref<GameObject>> Others;
  FIELDS(Behaviour, Others)

  void Update() override { UiVisibility::SetShown(*this, std::ranges::none_of(Others, &GameObject::ActiveSelf)); }
};

void AddScreenParts(MenuScene& scene) {
  const Ref<ScreenParts> parts = BuildScreenParts(*scene.Panels, scene.Menu);
  // The argument includes inactive children, because the panel may be hidden while the menu is
  // built.
  const auto panel = scene.Panels->GetComponentInChildren<TimedPanelView>(true);
  // The note is not a child of the root, so it needs its own rule to disappear together with it.
  for (const Ref<GameObject>& part : {parts->GetGameObject(), parts->BoundChild})
    part->AddComponent<GivesWay>()->Others = {panel->SecondaryObject, panel->ActionObject};
  const Ref<GameObject> findPlayers = parts->GetComponent<ObjectPair>()->First,
                        toRoom = parts->GetComponent<ObjectPair>()->Second;
  // In a party, the button that suggests a mode takes the place, but not from the way back to the room.
  findPlayers->AddComponent<GivesWay>()->Others = {panel->ExtraObject};
  panel->ExtraObject->AddComponent<GivesWay>()->Others = {toRoom};
  // Hidden in the room list, because the button leads there.
  toRoom->AddComponent<GivesWay>()->Others = {Ref(&scene.Screen(ScreenState::RoomList))};
}
MENU_PART(500, AddScreenParts);

/// Adds the note about waiting rewards to the footer, between the notices and the buttons of a party.
Ref<GameObject> AddRewardNote(GameObject& parent) {
  const Ref<Text> words = Ui::Label(parent, "Rewards", "panelsRewardsWait");
  words->SetLineBreaks(false);
  const Ref<GameObject> note = words->GetGameObject();
  FooterAreas().Rewards.Place(*note);
  const Ref<SpriteByKeyImage> gift = WidgetTree::Sign(*note, "Icon", "gift", UiSurface::Main);
  // The anchor is the middle of the left edge, and the offset of -24 moves the icon out to the
  // left, beside the words.
  Ui::Place(*gift->GetGameObject(), {0, 0.5f}, {-24, 0}, {24, 24});
  // The note becomes BoundChild, and ScreenBindingSystem::Bind attaches an entity to it through
  // this component.
  note->AddComponent<EntityBehaviour>();
  note->AddComponent<NoticeIndicator>()->Animator = StagedRevealPanel::MakeStage(*note);
  return note;
}

}  // namespace

Ref<ScreenParts> BuildScreenParts(GameObject& parent, const Ref<ScreenStateManager>& menu) {
  return Ui::Add<ScreenParts>(parent, "Corner", [&](ScreenParts& parts) {
    // The root is the object that carries ScreenParts, while the note is added to `parent` below.
    GameObject& root = *(parts.PartsRoot = parts.GetGameObject());
    FooterAreas().Rooms.Place(root);
    root.AddComponent<EntityBehaviour>();
    root.AddComponent<RoomPairMarker>();
    auto pair = root.AddComponent<ObjectPair>();
    const Ref<Button> find =
        EntityEvents::AddButton<MenuNavigationOpenPlayersEvent>(root, "FindPlayers", "playersFindOthers");
    find->GetComponentInChildren<Text>(true)->SetFontSize(TextSize::Plain);
    // The pair holds the object that WithIcon returns, so the icon is shown and hidden together
    // with the button.
    pair->First = ButtonLook::WithIcon(find, "friend")->GetGameObject();
    const Ref<Button> back =
        Ui::Action(root, "InRoom", "roomJoined", menu, &ScreenStateManager::GoToState, ScreenState::RoomList, true);
    const Ref<Text> words = back->GetComponentInChildren<Text>(true);
    words->SetFontSize(TextSize::Plain);
    words->SetLineBreaks(false);
    pair->Second = back->GetGameObject();
    // The start is the state outside a room: the first object of the pair is shown and the second
    // is hidden.
    pair->Second->SetActive(false);
    parts.BoundChild = AddRewardNote(parent);
  });
}

}  // namespace game
