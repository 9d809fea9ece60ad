/*
 * Builds and runs the popup menu of actions on a player. The prefab creates every entry once, and
 * the options passed in for a player then decide which of them are visible and clickable. A click
 * turns into an event to that player's entity, or to the system target for the user's own profile,
 * and closes the menu. The work behind each action is left to the receivers of these events.
 */
#include "menus/players/player_actions_popup.h"

#include "framework/engine/iengine.h"
#include "framework/engine/system_target.h"
#include "menus/players/player_search.h"
#include "menus/players/popup_menu.h"
#include "model/rooms/room_components.h"
#include "platform/ui/button.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"

namespace game {

REGISTER(EntityActionSecondEvent);
REGISTER(EntityActionThirdEvent);
REGISTER(EntityActionFourthEvent);

Ref<GameObject> EntityActionPopup::Prefab() {
  const auto prefab = Ui::Prefab<EntityActionPopup>("PlayerMenu", [](EntityActionPopup& popup, GameObject& object) {
    PopupMenu::Make(object);
    // This entry and the next have the same caption and icon. Setup shows one of the two, so the
    // user sees a single profile entry that leads to the right place.
    popup.PrimaryButton = PopupMenu::AddEntry(object, "Profile", "entryProfile", "friend");
    popup.AlternativeButton = PopupMenu::AddEntry(object, "OwnProfile", "entryProfile", "friend");
    popup.SecondButton = PopupMenu::AddEntry(object, "LeaveRoom", "playerMenuLeave", "door");
    popup.ThirdButton = PopupMenu::AddEntry(object, "Promote", "playerMenuPromote", "rank");
    popup.FourthButton = PopupMenu::AddEntry(object, "Remove", "playerMenuRemove", "close");
    popup.FifthButton = PopupMenu::AddEntry(object, "Befriend", "entryBefriend", "plus");
    popup.ExtraObject = PopupMenu::AddNote(object, "Blocked", "playerMenuBlocked");
    popup.ConfirmKey = {"entryBefriended"};
    popup.FloatingTextPrefab = FadingTextPrefab();
  });
  return prefab->GetGameObject();
}

void EntityActionPopup::Awake() {
  PointerPopup::Awake();
  PrimaryButton->OnClick.AddListener(this, &EntityActionPopup::Primary);
  SecondButton->OnClick.AddListener(this, &EntityActionPopup::SendAndHide<EntityActionSecondEvent>);
  ThirdButton->OnClick.AddListener(this, &EntityActionPopup::SendAndHide<EntityActionThirdEvent>);
  FourthButton->OnClick.AddListener(this, &EntityActionPopup::SendAndHide<EntityActionFourthEvent>);
  FifthButton->OnClick.AddListener(this, &EntityActionPopup::Fifth);
  AlternativeButton->OnClick.AddListener(this, &EntityActionPopup::Alternative);
}

void EntityActionPopup::Setup(const EntityActionOptions& options) {
  // The names are bound by position. Reordering the flags in TargetPopupOptions would still
  // compile but would switch the wrong entries.
  const auto& [target, showPrimary, showSecond, showThird, enableThird, showFourth, enableFourth, showFifth,
               showExtra] = options;
  // Clicks act on the target of the latest Setup.
  entity = target;
  UiExt::SetActive(*AlternativeButton, !showPrimary);
  UiExt::SetActive(*PrimaryButton, showPrimary);
  UiExt::SetActive(*SecondButton, showSecond);
  // Leaving can be clicked while at least one entity has a RoomMemberComponent.
  SecondButton->SetInteractable(!IEngine::Select<NodeWith<RoomMemberComponent>>().empty());
  UiExt::SetActive(*ThirdButton, showThird);
  ThirdButton->SetInteractable(enableThird);
  UiExt::SetActive(*FourthButton, showFourth);
  FourthButton->SetInteractable(enableFourth);
  UiExt::SetActive(*FifthButton, showFifth);
  ExtraObject->SetActive(showExtra);
  // Comes last, when it is settled which entries are active.
  PopupMenu::Fit(*this);
}

// Its event carries the player's id, so it cannot go through SendAndHide. Without an entity the
// click just closes the menu.
void EntityActionPopup::Primary() {
  if (entity) {
    EntitySelfIdEvent profile;
    profile.Id = entity->Id();
    EngineAccess::SendEvent(profile, *entity);
  }
  HideTooltip();
}

// Shared by the entries whose event has no data to fill in.
template <class E>
void EntityActionPopup::SendAndHide() {
  EngineAccess::SendEventToBoundEntity<E>(entity);
  HideTooltip();
}

// Also confirms the request with a floating text, which is left out when there is no entity.
void EntityActionPopup::Fifth() {
  EngineAccess::SendEventToBoundEntity<EntityActionFifthEvent>(entity);
  if (entity) ShowFloatingText(ConfirmKey.Text());
  HideTooltip();
}

// Needs no player, so it works even when the entity is empty.
void EntityActionPopup::Alternative() {
  EngineAccess::SendEventToBoundEntity<EntityActionAlternativeEvent>(SystemTarget::Create());
  HideTooltip();
}

}  // namespace game
