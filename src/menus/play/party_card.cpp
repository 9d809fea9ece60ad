#include "menus/play/party_card.h"

#include "account/notices/request_events.h"
#include "framework/engine/iengine.h"
#include "menus/account/user_level_view.h"
#include "menus/play/action_card.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "menus/players/pointer_hint.h"
#include "menus/rooms/member_limit.h"
#include "model/battle/battle_search.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/party_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/rect_transform.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/tooltips/tooltip.h"

namespace game {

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
  const Ref<Button> full = ButtonLook::WithIcon(Ui::AddButton(*place, "Full", "room.inviteFriends"), "lock");
  full->SetInteractable(false);
  full->GetGameObject()->AddComponent<TooltipSource>()->Key = {"hintLimit"};
  invitation->InactiveObject = full->GetGameObject();
  const auto limit = invitation->InteractiveObject->AddComponent<TooltipSource>();
  limit->Key = {"hintLimit"};
  limit->UseOwnDelay = true;
  limit->OwnDelay = 0;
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
      AddAction<SlotRefreshRequestEvent>(card, "Ready", "navReady");
      AddAction<ActionShortcutEvent>(card, "Leave", "party.leave");
      AddInvitation(object);
      party->Join = AddAction<ActionRequestEvent>(card, "Join", "party.join");
      party->Follow = AddAction<SecondaryActionRequestEvent>(card, "Follow", "party.follow");
      party->Choose = AddAction<ChooseRequestEvent>(card, "Choose", "party.choose");
      party->Again = AddAction<PendingIdRequestEvent>(card, "Again", "party.again");
      party->Search = AddAction<StateSevenRequestEvent>(card, "Search", "party.search");
      party->Answers = {AddAction<ConfirmRequestEvent>(card, "Confirm", "party.agree"),
                        AddAction<CancelRequestEvent>(card, "Cancel", "party.refuse"),
                        AddAction<ReopenClearRequestEvent>(card, "Later", "party.later"),
                        AddAction<ReopenRequestEvent>(card, "Show", "party.show")};
    });
    ActionCard::PlaceHeadline(*Ui::Heading(object, "Title", "chat.party")->GetGameObject());
    party->Members = Ui::Note(object, "Members");
    party->Members->SetAlignment(TextAnchor::MiddleRight);
    party->Members->SetRichText(false);
    ActionCard::PlaceHeadline(*party->Members->GetGameObject());
    constexpr float threeLines = 52;
    const Ref<RectTransform> place = party->Members->GetRectTransform();
    place->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, 0, threeLines);
    place->SetOffsetMin({96, place->OffsetMin().Y});
  });
}

static std::string NamesOfOthers() {
  struct MemberNode : NodeWith<PartyMemberMarker> {
    Has<NameTextComponent> Name;
    Lacks<CurrentUserComponent> IsAnother;
  };
  std::string names;
  for (const IEntity& member : IEngine::Select<MemberNode>()) {
    const std::string& name = member.GetComponentOf<NameTextComponent>().Text;
    names += names.empty() ? name : ", " + name;
  }
  return names;
}

void PartyCard::Update() {
  const auto users = IEngine::Select<NodeWith<CurrentUserComponent>>();
  if (users.empty()) return;
  const IEntity& user = users.First();
  Members->SetContent(NamesOfOthers());
  const auto* party = user.TryGetComponentOf<PanelLeaderComponent>();
  const bool isLeaderBusy = party && party->Leader && party->Leader->HasComponentOf<PanelBlockMarker>();
  Join->SetActive(isLeaderBusy);
  Follow->SetActive(party && !isLeaderBusy);
  Choose->SetActive(user.HasComponentOf<UnlockedMarkerComponent>());
  Again->SetActive(ScreenStateManager::Instance()->MenuEntity != nullptr);
  Search->SetActive(!IEngine::Select<NodeWith<SearchComponent>>().empty());
  for (const Ref<GameObject>& answer : Answers) answer->SetActive(user.HasComponentOf<PendingActionComponent>());
}

}  // namespace game
