#include "menus/play/party_card.h"

#include "account/notices/request_events.h"
#include "framework/engine/iengine.h"
#include "menus/home/attention_badges.h"
#include "menus/play/action_card.h"
#include "menus/play/battle_search.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "menus/rooms/battle_room_settings.h"
#include "menus/rooms/member_limit.h"
#include "model/battle/battle_presence.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/rect_transform.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/tooltips/tooltip.h"

namespace game {

template <class Event>
static Ref<GameObject> AddAction(GameObject& card, std::string_view name, std::string_view key) {
  return EntityEvents::AddButton<Event>(card, name, key)->GetGameObject();
}

Ref<GameObject> PartyCard::Prefab() {
  return GameObject::Prefab("PartyActions", [](GameObject& object) {
    const auto party = object.AddComponent<PartyCard>();
    ActionCard::Build(object, [&](GameObject& card) {
      AddAction<SlotRefreshRequestEvent>(card, "Ready", "navReady");
      AddAction<ActionShortcutEvent>(card, "Leave", "party.leave");
      party->Invite = EntityEvents::AddButton<PlayerPickerOpenEvent>(card, "Invite", "room.inviteFriends");
      party->Invite->GetGameObject()->AddComponent<TooltipSource>()->Key = {"hintLimit"};
      object.AddComponent<LimitSlotView>()->Slot = party->Invite->GetGameObject();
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
  const auto* size = user.TryGetComponentOf<PartySizeComponent>();
  const bool hasRoom = !size || size->Current < size->Max;
  Invite->SetInteractable(hasRoom);
  Invite->GetComponent<TooltipSource>()->IsOn = !hasRoom;  // says why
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
