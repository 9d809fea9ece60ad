/*
 * Builds and runs the popup that presents an item to the player. Show stores the entity and starts
 * the animation, Confirm schedules an event on that entity, and OnDisable takes the NoticeMarker
 * off it. Show must therefore come before Confirm.
 */
#include "extras/menus/items/item_notice_popup.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "menus/items/item_ui.h"
#include "platform/animation/animator.h"
#include "services/application/input_names.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"
#include "ui/menu/back_override.h"
#include "ui/popups/popup_window.h"

namespace game {

REGISTER(NoticeMarker);
REGISTER(NoticeAltMarker);
REGISTER(NoticeConfirmEvent);

Ref<ItemNoticePopup> ItemNoticePopup::Build(GameObject& object) {
  MakePopup(object)->Controller = PanelClips();
  auto popup = object.AddComponent<ItemNoticePopup>();
  GameObject& body = ItemUi::DialogBody(object);
  popup->TitleText = Ui::Title(body, "Title");
  popup->Icon = Ui::Icon(body, "Icon");
  ItemUi::SetHeight(*popup->Icon->GetGameObject(), 64);
  popup->LineText = Ui::Label(body, "Line");
  popup->CountText = Ui::Label(body, "Count");
  popup->ValueText = Ui::Label(body, "Value");
  Ui::MakeMain(Ui::Action(body, "Confirm", "items.confirm", popup, &ItemNoticePopup::Confirm));
  popup->CloseButton = Ui::AddButton(body, "Close", "items.close");
  return popup;
}

bool ItemNoticePopup::Show(IEntity& entity) {
  BackOverride::Take(this, &ItemNoticePopup::Close);
  Entity = entity.Share();
  // A popup that is already active gets the new entity without playing its show animation again.
  if (!GetGameObject()->ActiveSelf()) {
    GetGameObject()->SetActive(true);
    // Nothing in this class raises the alpha again, so the popup relies on its animation to become
    // visible.
    GetComponent<CanvasGroup>()->Alpha = 0;
    GetComponent<Animator>()->SetTrigger(ShowTrigger);
  }
  GetComponent<Animator>()->SetInteger(VariantParam, 0);
  return entity.HasComponentOf<NoticeMarker>() || entity.HasComponentOf<NoticeAltMarker>();
}

void ItemNoticePopup::Close() {
  BackOverride::Leave(*this);
  // The object stays active at this point. The marker is removed only when the object is disabled,
  // not when the hide animation is triggered.
  GetComponent<Animator>()->SetTrigger(HideTrigger);
}

void ItemNoticePopup::Confirm() {
  if (!EntityLookup::HasEntity(OfferedItemId)) return Close();  // the item is no longer offered
  NoticeConfirmEvent confirmation;
  confirmation.Target = EntityLookup::GetEntityById(OfferedItemId).Share();
  EngineAccess::NewEvent(confirmation).Attach(Entity).Schedule();
}

void ItemNoticePopup::SetValue(std::int64_t value) { ValueText->SetContent(FormatText(ValueFormat, value)); }

void ItemNoticePopup::Start() {
  started = true;
  // Start runs once per component, so showing the popup again does not add a second listener.
  CloseButton->OnClick.AddListener(this, &ItemNoticePopup::Close);
}

void ItemNoticePopup::Update() {
  if (InputNames::Button2Down()) Close();
}

void ItemNoticePopup::OnDisable() {
  // `started` keeps a popup that was disabled before its first Start from touching the entity. The
  // entity may also have been deleted while the popup was open. A NoticeAltMarker is left in
  // place.
  if (started && Entity && Entity->IsAlive()) Entity->RemoveComponentIfPresent<NoticeMarker>();
}

}  // namespace game
