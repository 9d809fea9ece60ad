/*
 * Implements two small popups: one copies a text or a part of it, the other offers actions on a
 * player. Content comes in through SetContent, Awake ties each button to its handler, and the
 * handlers finish by hiding the tooltip. CopyMenuSystem opens the popup that a label names as its
 * source. The player's popup keeps its target in entity, which Setup must fill before a click has
 * a player to act on.
 */
#include "menus/players/pointer_menus.h"

#include "framework/engine/system_target.h"
#include "framework/system.h"
#include "menus/players/entry_popup.h"
#include "menus/players/player_queries.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/linear_layout_group.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/input/right_click.h"

namespace game {

REGISTER(EntityActionSecondEvent);
REGISTER(EntityActionThirdEvent);
REGISTER(EntityActionFourthEvent);

void CopyPopup::Awake() {
  PointerPopup::Awake();
  CopyAllButton->OnClick.AddListener(this, &CopyPopup::CopyAll);
  CopyHeadButton->OnClick.AddListener(this, &CopyPopup::CopyHead);
  CopyTailButton->OnClick.AddListener(this, &CopyPopup::CopyTail);
}

// Splits at the first colon: "Ann:7" gives "Ann", and CopyTail gives "7". A text that starts with
// a colon is copied whole instead of as an empty head. Without a colon, find returns npos, so the
// head is the whole text, and so is the tail, because npos + 1 wraps to 0.
void CopyPopup::CopyHead() { Copy(Text.starts_with(':') ? Text : Text.substr(0, Text.find(':'))); }

void CopyPopup::Copy(const std::string& part) {
  Clipboard::Text = part;
  ShowFloatingText(Confirmation.Text());
  HideTooltip();
}

Ref<GameObject> EntityActionPopup::Prefab() {
  const auto prefab = Ui::Prefab<EntityActionPopup>("PlayerMenu", [](EntityActionPopup& popup, GameObject& object) {
    object.AddComponent<CanvasGroup>();
    object.AddComponent<VerticalLayoutGroup>();
    popup.PrimaryButton = Ui::AddButton(object, "Profile", "entryProfile");
    // Has the same caption as the Profile button; Setup shows exactly one of the two.
    popup.AlternativeButton = Ui::AddButton(object, "OwnProfile", "entryProfile");
    popup.SecondButton = Ui::AddButton(object, "LeaveRoom", "playerMenuLeave");
    popup.ThirdButton = Ui::AddButton(object, "Promote", "playerMenuPromote");
    popup.FourthButton = Ui::AddButton(object, "Remove", "playerMenuRemove");
    popup.FifthButton = Ui::AddButton(object, "Befriend", "entryBefriend");
    popup.ExtraObject = Ui::Label(object, "Blocked", "playerMenuBlocked")->GetGameObject();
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
  // The fields are bound by position, so this list must follow the order of TargetPopupOptions.
  // Two swapped flags of the same type would still compile and switch the wrong buttons.
  const auto& [target, showPrimary, showSecond, showThird, enableThird, showFourth, enableFourth, showFifth,
               showExtra] = options;
  entity = target;
  UiExt::SetActive(*AlternativeButton, !showPrimary);
  UiExt::SetActive(*PrimaryButton, showPrimary);
  UiExt::SetActive(*SecondButton, showSecond);
  UiExt::SetActive(*ThirdButton, showThird);
  ThirdButton->SetInteractable(enableThird);
  UiExt::SetActive(*FourthButton, showFourth);
  FourthButton->SetInteractable(enableFourth);
  UiExt::SetActive(*FifthButton, showFifth);
  ExtraObject->SetActive(showExtra);
}

void EntityActionPopup::Primary() {
  if (entity) {
    EntitySelfIdEvent profile;
    profile.Id = entity->Id();
    EngineAccess::SendEvent(profile, *entity);
  }
  HideTooltip();
}

template <class E>
void EntityActionPopup::SendAndHide() {
  EngineAccess::SendEventToBoundEntity<E>(entity);
  HideTooltip();
}

void EntityActionPopup::Fifth() {
  EngineAccess::SendEventToBoundEntity<EntityActionFifthEvent>(entity);
  // Without a target no confirmation appears, but the popup still closes.
  if (entity) ShowFloatingText(ConfirmKey.Text());
  HideTooltip();
}

void EntityActionPopup::Alternative() {
  // The user's own profile does not depend on the popup's player, so the event goes to a
  // SystemTarget instead of entity.
  EngineAccess::SendEventToBoundEntity<EntityActionAlternativeEvent>(SystemTarget::Create());
  HideTooltip();
}

namespace {

class CopyMenuSystem : public EntityLookup {
 public:
  CopyMenuSystem() { On<&CopyMenuSystem::Forward>(); }

  void Forward(EntryMenuEvent&, NodeWith<CopyMenuSource>& source) {
    // The label is read when the event arrives, so the popup gets the text as it stands at that
    // moment.
    TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), source.Its->Label->Content(), source.Its->PopupPrefab,
                                         false);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CopyMenuSystem);

}  // namespace
}  // namespace game
