/*
 * Builds the card of the player's party and keeps it current while it is on the screen. The prefab
 * creates all buttons once, and each of them only sends an event; the handlers in
 * mode_selection.cpp react to several of these. Update then reads the user, the party leader and
 * the menu in every frame, and shows the buttons that fit. It also compares the rows with the
 * party's members and rebuilds them only after a change, since a member's entity carries its row
 * as a component.
 */
#include "menus/play/party_card.h"

#include <algorithm>

#include "account/notices/request_events.h"
#include "framework/engine/iengine.h"
#include "menus/account/user_level_view.h"
#include "menus/play/action_card.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "menus/players/pointer_hint.h"
#include "menus/players/target_popup.h"
#include "menus/rooms/member_limit.h"
#include "model/battle/battle_search.h"
#include "model/items/entity_looks.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/party_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/rect_transform.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/pointer_events.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/tooltips/tooltip.h"

namespace game {

// Returns the button's object rather than the button, because the callers keep it only to show and
// hide it.
template <class Event>
static Ref<GameObject> AddAction(GameObject& card, std::string_view name, std::string_view key) {
  return EntityEvents::AddButton<Event>(card, name, key)->GetGameObject();
}

/// Adds the button that invites a friend. It is visible while the party has a free place.
static void AddInvitation(GameObject& card) {
  const Ref<GameObject> place = Ui::Child(card, "Place");
  const auto slot = card.AddComponent<LimitSlotView>();
  slot->Slot = place;
  // The hint is to the left, because the card is at the edge of the screen.
  constexpr float beside = HintBubble::Width + 2 * Gap::Groups;
  card.AddComponent<PointerHintAnchor>()->Place = Ui::Place(*Ui::Child(*place, "Hint"), {0, 1}, {-beside, 0}, {});
  // Added after the anchor, because systems treat a label without an anchor as the user's own.
  const auto invitation = card.AddComponent<ServiceTextLabel>();
  invitation->InteractiveObject = AddAction<PlayerPickerOpenEvent>(*place, "Invite", "room.inviteFriends");
  // A second button with the same caption stands in for the first when no invitation is possible.
  // It cannot be clicked and has a lock as its icon.
  const Ref<Button> full = ButtonLook::WithIcon(Ui::AddButton(*place, "Full", "room.inviteFriends"), "lock");
  full->SetInteractable(false);
  full->GetGameObject()->AddComponent<TooltipSource>()->Key = {"hintLimit"};
  invitation->InactiveObject = full->GetGameObject();
  const auto limit = invitation->InteractiveObject->AddComponent<TooltipSource>();
  limit->Key = {"hintLimit"};
  limit->UseOwnDelay = true;
  // With its own delay of 0, the hint of the active button does not wait.
  limit->OwnDelay = 0;
  // Both buttons cover the same place, so only one may be visible at a time. The call below starts
  // with the active one.
  for (const auto& button : {invitation->InteractiveObject, invitation->InactiveObject}) Ui::Fill(*button);
  invitation->SetActiveState(true);
  slot->Request = WidgetTree::Sign(*place, "Asked", "clock", UiSurface::QuietText)->GetGameObject();
  Ui::Place(*slot->Request, {1, 0.5f}, {-11, 0}, {14, 14});
  slot->Request->SetActive(false);
}

Ref<GameObject> PartyCard::Prefab() {
  return GameObject::Prefab("PartyActions", [](GameObject& object) {
    const auto party = object.AddComponent<PartyCard>();
    ActionCard::Build(object, [&](GameObject& card) {
      // This button and the next are not stored, because Update never hides them. The stored ones
      // depend on the state of the party.
      AddAction<SlotRefreshRequestEvent>(card, "Ready", "navReady");
      AddAction<ActionShortcutEvent>(card, "Leave", "party.leave");
      // Gets the outer object instead of the inner card, so the components for the free place sit
      // beside PartyCard.
      AddInvitation(object);
      party->Join = AddAction<ActionRequestEvent>(card, "Join", "party.join");
      party->Follow = AddAction<SecondaryActionRequestEvent>(card, "Follow", "party.follow");
      party->Choose = AddAction<ChooseRequestEvent>(card, "Choose", "party.choose");
      party->Again = AddAction<PendingIdRequestEvent>(card, "Again", "party.again");
      party->Battle = AddAction<StateSevenRequestEvent>(card, "Battle", "party.battle");
      party->Answers = {AddAction<ConfirmRequestEvent>(card, "Confirm", "party.agree"),
                        AddAction<CancelRequestEvent>(card, "Cancel", "party.refuse"),
                        AddAction<ReopenClearRequestEvent>(card, "Later", "party.later")};
    });
    ActionCard::PlaceHeadline(*Ui::Heading(object, "Title", "chat.party")->GetGameObject());
    party->Members = Ui::Child(object, "Members", [](GameObject& members) {
      ActionCard::PlaceHeadline(members);
      const auto grid = members.AddComponent<GridLayoutGroup>();
      grid->SetCellSize({180, PartyCard::RowHeight});
      grid->SetSpacing({Gap::Small, Gap::Small});
      // PlaceRows calculates with two columns, so the grid has to use the same number.
      grid->SetConstraint(GridConstraint::FixedColumnCount);
    });
  });
}

/// Makes room for the rows below the title.
void PartyCard::PlaceRows() {
  constexpr int title = 48, columns = 2, inside = static_cast<int>(Gap::Inside);
  // Rounds up to whole lines: 3 members give (3 + 2 - 1) / 2 = 2 lines, and 0 members give 0, so
  // that only the title takes up room.
  const auto lines = (std::ssize(rows) + columns - 1) / columns;
  const float height = static_cast<float>(lines) * (RowHeight + Gap::Small);
  Members->GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, title, height);
  // This is the grid of the card itself, not the one in Members. Its top padding moves the buttons
  // below the title and the rows.
  GetComponent<GridLayoutGroup>()->SetPadding({inside, inside, title + static_cast<int>(height), inside});
}

/// A click on the row of another member opens the actions for this player.
static Ref<GameObject> RowPrefab() {
  return GameObject::Prefab("PartyMember", [](GameObject& object) {
    object.AddComponent<EntityBehaviour>();
    UiSurface::Control(object);
    object.AddComponent<Button>();
    object.AddComponent<UiEventForwarder>();
    object.AddComponent<TargetMemberView>()->Prefab = TargetActionPopup::Prefab();
    const Ref<Text> name = Ui::Label(object, "Name");
    name->SetRichText(false);  // player names can contain markup
    Ui::Inset(*name->GetGameObject(), Gap::Small, 0);
    // ShowMembers finds this sign by its name, so the name must be the same in both places.
    const Ref<GameObject> ready = WidgetTree::Sign(object, "Ready", "check", UiSurface::Own)->GetGameObject();
    Ui::Place(*ready, {1, 0.5f}, {-Gap::Inside, 0}, {16, 16});
  });
}

void PartyCard::RemoveRows() {
  // The list is emptied before the first row goes, so it never holds a row that is already
  // discarded.
  for (const Ref<GameObject>& row : std::exchange(rows, {})) {
    if (!row) continue;  // the whole menu is being destroyed
    const auto member = row->GetComponent<EntityBehaviour>();
    // A member who has left may have no living entity any more. From a living one the row must be
    // detached, or the member would seem to have a row still and could not get a new one.
    if (member->Entity && member->Entity->IsAlive()) member->DetachEntity();
    SceneObjectUtil::Discard(row);
  }
}

void PartyCard::ShowMembers() {
  struct MemberNode : NodeWith<PartyMemberMarker> {
    Has<NameTextComponent> Name;
  };
  std::vector<IEntity*> members;
  for (IEntity& member : IEngine::Select<MemberNode>()) {
    // While the player changes to another party, there are two cards. A member can have a row on only one of them.
    const auto* row = member.TryGetComponentOf<TargetMemberView>();
    if (!row || row->GetTransform()->Parent() == Members->GetTransform()) members.push_back(&member);
  }
  // Compares the entities in order, so a new, missing or moved member leads to a rebuild. If C
  // joins A and B, all three rows are created again. Without a change the rows stay, although this
  // runs in every frame.
  if (!std::ranges::equal(rows, members, {},
                          [](auto& row) { return row->template GetComponent<EntityBehaviour>()->Entity.get(); })) {
    RemoveRows();
    for (IEntity* member : members) {
      rows.push_back(Instantiate(RowPrefab(), Members->GetTransform()));
      rows.back()->GetComponent<EntityBehaviour>()->AttachEntity(*member);
    }
    PlaceRows();
  }
  // From here on, rows and members have equal length and order, so one index fits both. Names and
  // ready signs are refreshed even if no row was rebuilt.
  for (std::size_t i = 0; i < rows.size(); ++i) {
    rows[i]->GetComponentInChildren<Text>(true)->SetContent(EntityLooks::NameOf(*members[i]));
    rows[i]->GetTransform()->Find("Ready")->GetGameObject()->SetActive(
        members[i]->HasComponentOf<ActiveOptionComponent>());
  }
}

void PartyCard::Update() {
  const auto users = IEngine::Select<NodeWith<CurrentUserComponent>>();
  // Without a current user the card keeps its last state.
  if (users.empty()) return;
  const IEntity& user = users.First();
  ShowMembers();
  const auto* party = user.TryGetComponentOf<PanelLeaderComponent>();
  // A party without a known leader counts as not busy, so it shows Follow. Without the leader
  // component on the user, neither Join nor Follow is visible.
  const bool isLeaderBusy = party && party->Leader && party->Leader->HasComponentOf<PanelBlockMarker>();
  Join->SetActive(isLeaderBusy);
  Follow->SetActive(party && !isLeaderBusy);
  // ChooseEntity sets this entity and ForgetParty clears it when that party ends, so Choose and
  // Again are never visible together.
  const bool hasAsked = ScreenStateManager::Instance()->MenuEntity != nullptr;
  Choose->SetActive(!hasAsked && user.HasComponentOf<UnlockedMarkerComponent>());
  Again->SetActive(hasAsked);
  Battle->SetActive(!IEngine::Select<NodeWith<ProgressTimerComponent>>().empty());
  // The three answers appear and vanish together, because each of their handlers removes this
  // component from the user.
  for (const Ref<GameObject>& answer : Answers) answer->SetActive(user.HasComponentOf<PendingActionComponent>());
}

}  // namespace game
