/*
 * Runs two popups that open at the pointer, one for copying text and one for actions on an entity.
 * Setup chooses the buttons and stores the entity; a click then sends the matching event and hides
 * the popup. The copy popup is opened by CopyMenuSystem, which reacts to an EntryMenuEvent on an
 * entity with a CopyMenuSource.
 */
#include "menus/panels/pointer_menus.h"

#include "framework/engine/system_target.h"
#include "framework/system.h"
#include "menus/navigation/node_with.h"
#include "menus/panels/player_queries.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/ui/button.h"
#include "services/boot/engine_access.h"
#include "ui/core/entry_popup.h"
#include "ui/core/ui_ext.h"

namespace game {

REGISTER(EntityActionSecondEvent);
REGISTER(EntityActionThirdEvent);
REGISTER(EntityActionFourthEvent);
REGISTER(EntityActionFifthEvent);

void CopyPopup::Awake() {
  PointerPopup::Awake();
  CopyAllButton->OnClick.AddListener(this, &CopyPopup::CopyAll);
  CopyHeadButton->OnClick.AddListener(this, &CopyPopup::CopyHead);
  CopyTailButton->OnClick.AddListener(this, &CopyPopup::CopyTail);
}

// Copies what stands before the first colon: "ab:cd:ef" gives "ab". Text without a colon is copied
// whole, since find then returns npos, and so is text that starts with one, where the head would
// be empty.
void CopyPopup::CopyHead() { Copy(Text.starts_with(':') ? Text : Text.substr(0, Text.find(':'))); }

void CopyPopup::Copy(const std::string& part) {
  Clipboard::Text = part;
  ShowFloatingText(Confirmation.Text());
  HideTooltip();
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
  // Kept until the next Setup, because the click handlers run later and need it.
  entity = options.Entity;
  // Depends on the same option as the primary button, inverted, so one of the two is shown at a
  // time.
  UiExt::SetActive(*AlternativeButton, !options.ShowPrimary);
  UiExt::SetActive(*PrimaryButton, options.ShowPrimary);
  UiExt::SetActive(*SecondButton, options.ShowSecond);
  UiExt::SetActive(*ThirdButton, options.ShowThird);
  // Separate from visibility: the button can be shown and still refuse clicks.
  ThirdButton->SetInteractable(options.EnableThird);
  UiExt::SetActive(*FourthButton, options.ShowFourth);
  FourthButton->SetInteractable(options.EnableFourth);
  UiExt::SetActive(*FifthButton, options.ShowFifth);
  ExtraObject->SetActive(options.ShowExtra);
}

void EntityActionPopup::Primary() {
  // Without an entity the click just closes the popup.
  if (entity) {
    EntitySelfIdEvent profile;
    profile.Id = entity->Id();
    EngineAccess::SendEvent(profile, *entity);
  }
  HideTooltip();
}

// Defined here and not in the header, which works because Awake above instantiates it for the
// events it needs. A use from another source file wouldn't link for a new event type.
template <class E>
void EntityActionPopup::SendAndHide() {
  EngineAccess::SendEventToBoundEntity<E>(entity);
  HideTooltip();
}

void EntityActionPopup::Fifth() {
  EngineAccess::SendEventToBoundEntity<EntityActionFifthEvent>(entity);
  // The confirmation appears only when there was an entity to act on.
  if (entity) ShowFloatingText(ConfirmKey.Text());
  HideTooltip();
}

void EntityActionPopup::Alternative() {
  // Goes to a system target instead of the stored entity, so it doesn't depend on one being set.
  EngineAccess::SendEventToBoundEntity<EntityActionAlternativeEvent>(SystemTarget::Create());
  HideTooltip();
}

namespace {

class CopyMenuSystem : public EntityLookup {
 public:
  CopyMenuSystem() { On<&CopyMenuSystem::Forward>(); }

  void Forward(EntryMenuEvent&, NodeWith<CopyMenuSource>& source) {
    // The label is read when the menu opens, so the popup gets the text as it is at that moment.
    TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), source.Its->Label->Content(), source.Its->PopupPrefab,
                                         false);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CopyMenuSystem);

}  // namespace
}  // namespace game
