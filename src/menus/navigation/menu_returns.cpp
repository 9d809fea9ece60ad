/*
 * Brings the menu back to a known screen when the lobby is ready, a result closes or the menu
 * itself appears, and keeps what hangs on it in step. One system relays follow-up events to the
 * menu entity. Another gives entities to the parts made by BuildScreenParts when the menu is
 * added, and deletes them when it goes. The indicator, one of these parts, is refreshed one frame
 * after a change of the notices, and the button beside it sends the event that opens the list of
 * other players.
 */
#include "menus/navigation/menu_returns.h"

#include "account/notices/notice_cards.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/navigation/menu_flow.h"
#include "menus/navigation/panel_nodes.h"
#include "menus/results/state_card.h"
#include "menus/rewards/reveal_panels.h"
#include "menus/rooms/battle_room_settings.h"
#include "menus/rooms/roster_rows.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/linear_layout_group.h"
#include "services/scene/scene_object_util.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/layout/object_pair.h"
#include "ui/menu/menu_moments.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

using RoomNode = NodeWith<RoomSettingsComponent>;
using NoticeNode = NodeWith<NoticeOrderComponent>;

class DeferredRelaySystem : public EntityLookup {
 public:
  struct FlagNode : MenuEntity {
    Has<RelayFlagComponent> Flag;
  };
  using PopupNode = NodeWith<PopupOpenMarker>;
  using Popups = All<NodeList<PopupNode>>;

  DeferredRelaySystem() {
    On<&DeferredRelaySystem::AddFlag>();
    On<&DeferredRelaySystem::RelayA>();
    On<&DeferredRelaySystem::RelayBWhenNone>();
    On<&DeferredRelaySystem::RelayBWhenOne>();
    On<&DeferredRelaySystem::RelayB<ComponentRemovedEvent, NoticeNode>>();
    On<&DeferredRelaySystem::RelayB<ScreenReopenedEvent, Node>>();
    On<&DeferredRelaySystem::RelayC>();
    On<&DeferredRelaySystem::HomeAndRelayC>();
  }

  // A flag that is already there keeps its Enabled value. RelayA and the two handlers that count
  // popups need this component on the menu, since they ask for a FlagNode.
  void AddFlag(ComponentAddedEvent&, MenuEntity& menu) { menu.Entity->AddComponentIfAbsent<RelayFlagComponent>(); }

  void RelayA(HomeScreenShownEvent&, Node&, All<FlagNode> menu) {
    if (IsEnabled(*menu)) Relay<RelayEventA>(*menu);
  }
  void RelayBWhenNone(ComponentAddedEvent&, NoticeNode&, All<FlagNode> menu, Popups popups) {
    // With a popup open the notice is not relayed now. RelayBWhenOne makes up for it when the last
    // popup closes.
    if (IsEnabled(*menu) && popups.empty()) Relay<RelayEventB>(*menu);
  }
  void RelayBWhenOne(ComponentRemovedEvent&, PopupNode&, All<FlagNode> menu, Popups popups) {  // the one that closes
    // The closing popup still counts while its removal is handled. Of two open popups, the first
    // to close sees 2 and relays nothing; the second sees 1 and relays.
    if (IsEnabled(*menu) && popups.size() == 1) Relay<RelayEventB>(*menu);
  }
  // Looks at neither the flag nor the open popups, so a removed notice or a reopened screen is
  // relayed even when the handlers above would hold back.
  template <class E, class N>
  void RelayB(E&, N&, TheMenu menu) {
    Relay<RelayEventB>(*menu);
  }
  void RelayC(LobbyReadyEvent&, UserEntity&, TheMenu menu) { Relay<RelayEventC>(*menu); }
  void HomeAndRelayC(DeferredRelayHomeAndRelayCEvent&, Node&, TheMenu menu) {
    menu->Manager->GoHome();
    Relay<RelayEventC>(*menu);
  }

 private:
  static bool IsEnabled(const FlagNode& menu) { return menu.Flag->Enabled; }

  template <class E>
  void Relay(const Node& target) {
    NewEventOfType<E>().AttachNode(target).ScheduleDelayed(0);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, DeferredRelaySystem);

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
    // Entities from an earlier binding are deleted before new ones are attached, so repeated
    // binding does not pile them up.
    Unbind(*parts);
    parts->PartsRoot->GetComponent<EntityBehaviour>()->AttachEntity(CreateEntity("ScreenParts"));
    parts->BoundChild->GetComponent<EntityBehaviour>()->AttachEntity(CreateEntity("ScreenPartsChild"));
    // Added last, once both entities exist. Release takes it away before deleting them, so the
    // marker is not on the menu while the parts lack their entities.
    menu.Entity->AddComponentIfAbsent<ScreenBoundMarker>();
  }
  void Release(ComponentRemovedEvent&, MenuEntity& menu) {
    menu.Entity->RemoveComponentIfPresent<ScreenBoundMarker>();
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
      // The test for an entity makes this repeatable: before the first binding, or after a
      // release, there is nothing to delete.
      if (holder && holder->Entity) holder->DeleteEntity();
    }
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ScreenBindingSystem);

/// Takes the player home when the menu begins, or a result ends.
class MenuNavigationSystem : public EntityLookup {
 public:
  MenuNavigationSystem() {
    On<&MenuNavigationSystem::OpenPlayers>();
    On<&MenuNavigationSystem::GoHome>();
    OnLate<&MenuNavigationSystem::ReturnFromResult>();
    On<&MenuNavigationSystem::ResetAndGoHome>();
  }

  void OpenPlayers(MenuNavigationOpenPlayersEvent&, Node&, TheMenu menu) {
    menu->Manager->ClearHistoryAndGoHome();
    menu->Manager->GoToState(ScreenState::OtherPlayers, true);
  }
  void GoHome(ComponentAddedEvent&, MenuEntity& menu, TheUser) { menu.Manager->ClearHistoryAndGoHome(); }
  void ReturnFromResult(PopupClosedEvent&, NodeWith<StateCardWidget>&, TheMenu menu, All<Optional<RoomNode>> room) {
    menu->Manager->ClearHistoryAndGoHome();
    // The room is optional. With one, the player goes on to the room list; without one, the home
    // screen stays.
    if (room) menu->Manager->GoToState(ScreenState::RoomList, true);
  }
  void ResetAndGoHome(LobbyReadyEvent&, UserEntity&, TheMenu menu) {
    menu->Manager->ResetHistory();
    menu->Manager->ClearHistoryAndGoHome();
  }
};
INSTALL("MenuFlowInstaller.Install", 500, MenuNavigationSystem);

struct IndicatorCheckEvent : EcsEvent {};

/// Looks at the notices in the frame after they have changed, when those that go have gone.
class FrameMarkedIndicatorSystem : public EntityLookup {
 public:
  static constexpr float CheckDelay = 3;  // seconds

  using IndicatorNode = NodeWith<NoticeIndicator>;
  using RewardNode = NodeWith<NoticeRewardComponent>;

  FrameMarkedIndicatorSystem() {
    On<&FrameMarkedIndicatorSystem::Mark<ComponentAddedEvent, RewardNode>>();
    On<&FrameMarkedIndicatorSystem::Mark<ComponentRemovedEvent, RewardNode>>();
    On<&FrameMarkedIndicatorSystem::Mark<LobbyReadyEvent, UserEntity>>();
    On<&FrameMarkedIndicatorSystem::Mark<IndicatorCheckEvent, IndicatorNode>>();
    On<&FrameMarkedIndicatorSystem::Mark<ComponentAddedEvent, IndicatorNode>>();
    On<&FrameMarkedIndicatorSystem::Refresh>();
    On<&FrameMarkedIndicatorSystem::Flash>();
  }

  template <class E, class N>
  void Mark(E&, N&) {
    // Changes in frame 100 set 101, however many there are, so Refresh looks for rewards once, in
    // frame 101. A change in 101 that comes before Refresh moves the look to 102.
    MarkedFrame = Time::FrameCount() + 1;
  }
  void Refresh(FrameEvent&, IndicatorNode& indicator) {
    if (Time::FrameCount() == MarkedFrame) SetIndicator(indicator, !NodesOfType<RewardNode>().empty());
  }
  /// A new level may have opened further notices.
  void Flash(LevelChangedEvent&, UserEntity&, All<IndicatorNode> indicator) {
    SetIndicator(*indicator, true);
    // The light goes on at once, whether or not a reward exists. After the delay this event
    // reaches Mark, and Refresh in the next frame puts out the light if there is no reward.
    NewEventOfType<IndicatorCheckEvent>().AttachNode(*indicator).ScheduleDelayed(CheckDelay);
  }

 private:
  static void SetIndicator(const IndicatorNode& indicator, bool isOn) {
    indicator.Its->Animator->SetBool(ShownFlag, isOn);
  }

  // No frame has this number, so nothing is refreshed before the first mark.
  std::int32_t MarkedFrame = -1;
};
INSTALL("MenuScreensInstaller.Install", 500, FrameMarkedIndicatorSystem);

void AddScreenParts(MenuScene& scene) { BuildScreenParts(*scene.Panels); }
MENU_PART(500, AddScreenParts);

}  // namespace

Ref<ScreenParts> BuildScreenParts(GameObject& parent) {
  return Ui::Add<ScreenParts>(parent, "Corner", [](ScreenParts& parts) {
    GameObject& root = *(parts.PartsRoot = parts.GetGameObject());
    Ui::Place(root, {0, 1}, {200, -90}, {360, 30});  // above all screens, left of the play panel
    root.AddComponent<HorizontalLayoutGroup>();
    // Bind fetches this component from both objects and uses it without a check, so the root and
    // the child below must each have one.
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
