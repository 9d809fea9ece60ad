#include "menus/play/party_card.h"

#include "framework/engine/iengine.h"
#include "menus/home/attention_badges.h"
#include "menus/play/action_card.h"
#include "menus/play/battle_search.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/screen_state_manager.h"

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
  });
}

void PartyCard::Update() {
  const auto users = IEngine::Select<NodeWith<CurrentUserComponent>>();
  if (users.empty()) return;
  const IEntity& user = users.First();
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
