/*
 * Builds and runs the item popups, along with small views for buttons, counters and text. The
 * Build functions create the widgets and wire the buttons, Show or Setup fills in the content, and
 * the button handlers close the popup or send an event through EngineAccess. State passed to Show,
 * such as the counts or the entity, is kept in the popup because the later confirmation needs it.
 */
#include "menus/items/item_dialogs.h"

#include "audio/menu_sounds.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/items/item_ui.h"
#include "platform/animation/animator.h"
#include "platform/audio/audio_source.h"
#include "platform/machine/input.h"
#include "platform/ui/ui.h"
#include "services/application/input_names.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"
#include "ui/menu/back_override.h"
#include "ui/popups/popup_window.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

REGISTER(CountsConfirmedEvent);
REGISTER(NoticeMarker);
REGISTER(NoticeAltMarker);
REGISTER(NoticeConfirmEvent);

Ref<ConfirmCountsDialog> ConfirmCountsDialog::Build(GameObject& object) {
  MakePopup(object)->Controller = PopupClips(&PopupBase::FinishHide);
  auto dialog = object.AddComponent<ConfirmCountsDialog>();
  GameObject& body = ItemUi::PopupBody(object);
  dialog->CountTextA = Ui::Label(body, "Give");
  dialog->CountTextB = Ui::Label(body, "Get");
  Ui::Action(body, "Confirm", "items.confirm", dialog, &ConfirmCountsDialog::Confirm);
  // Cancelling goes through ShowHint, which closes the dialog first and then shows a hint if one
  // is configured.
  Ui::Action(body, "Cancel", "items.purchase.cancel", dialog, &ConfirmCountsDialog::ShowHint);
  return dialog;
}

void ConfirmCountsDialog::Show(std::int64_t countA, std::int64_t countB) {
  // Kept for Confirm, so the event carries the same numbers that the player saw.
  CountA = countA;
  CountB = countB;
  CountTextA->SetContent(FormatText(CountKeyA.Text(), countA));
  CountTextB->SetContent(FormatText(CountKeyB.Text(), countB));
  Show();
}

void ConfirmCountsDialog::Confirm() {
  Close();
  // Without an entity on this object there is no receiver, and the dialog just closes.
  if (auto holder = GetComponent<EntityBehaviour>(); holder && holder->Entity)
    EngineAccess::SendEvent(CountsConfirmedEvent(CountA, CountB), *holder->Entity);
}

void ConfirmCountsDialog::ShowHint() {
  Close();
  // Whoever sets HintKey must also set HintButton, since it is dereferenced below.
  if (!GetComponent<EntityBehaviour>() || HintKey.Key.empty()) return;
  auto hint = std::make_shared<TutorialStepData>();
  hint->Kind = StepKind::WaitForButton;
  hint->Text = HintKey.Text();
  hint->Anchor = HintTarget;
  hint->Button = HintButton->GetComponent<Button>();  // nothing else would end the hint
  TutorialOverlay::Instance()->AllowButton(hint->Button);
  TutorialOverlay::Instance()->Show(hint, true, {HintButton});
}

Ref<ItemInfoDialog> ItemInfoDialog::Build(GameObject& object) {
  MakePopup(object)->Controller = PopupClips(&DialogPopup::FinishHide);
  Ui::OwnEntity(object);
  auto dialog = object.AddComponent<ItemInfoDialog>();
  GameObject& body = ItemUi::PopupBody(object);
  dialog->TitleText = Ui::Label(body, "Title");
  dialog->Icon = Ui::Icon(body, "Icon");
  dialog->MessageText = Ui::Label(body, "Message");
  dialog->ExtraObject = Ui::Hidden(body, "Extra");
  dialog->FirstCaption = Ui::Label(body, "Subtitle");
  dialog->FirstButton = Ui::AddButton(body, "Cancel", "items.purchase.cancel");
  dialog->SecondButton = Ui::AddButton(body, "Confirm");
  // The button is created without a text key; its caption comes from Setup through this label.
  dialog->SecondCaption = dialog->SecondButton->GetComponentInChildren<Text>(true);
  dialog->ButtonKey = {"items.confirm"};
  return dialog;
}

void ItemInfoDialog::Setup(std::string_view name, std::string_view message, std::string_view iconKey, double value,
                           bool useKey, std::string_view unit, bool alternate) {
  SetTitle(FormatText("{0} {1}", TitleKey.Text(), name));
  // Without useKey the subtitle is built from the number, so 2.5 and "kg" give "2.5 kg.", and
  // alternate has no effect. With useKey, alternate chooses SubtitleKeyB over SubtitleKeyA and
  // also shows the extra object.
  ExtraObject->SetActive(useKey && alternate);
  SetFirstCaption(useKey ? (alternate ? SubtitleKeyB : SubtitleKeyA).Text() : FormatText("{0} {1}.", value, unit));
  // With an empty ButtonKey the button keeps the caption it has.
  if (!ButtonKey.Key.empty()) SetSecondCaption(ButtonKey.Text());
  SetMessage(message);
  SetIcon(iconKey);
}

void ItemInfoDialog::SetIcon(std::string_view key) { Icon->SetKey(key); }

void SoundDialogPopup::Open() {
  DialogPopup::Open();
  Ref<MenuSoundSet> sounds = MenuSoundSet::Get();
  if (!sounds->Enabled()) return;
  // Stopped first, so that a sound still playing for an earlier popup starts again from its
  // beginning.
  sounds->PopupOpens()->Stop();
  sounds->PopupOpens()->Play();
}

Ref<ItemNoticePopup> ItemNoticePopup::Build(GameObject& object) {
  MakePopup(object)->Controller = PanelClips();
  auto popup = object.AddComponent<ItemNoticePopup>();
  GameObject& body = ItemUi::PopupBody(object);
  popup->TitleText = Ui::Label(body, "Title");
  popup->Icon = Ui::Icon(body, "Icon");
  popup->LineText = Ui::Label(body, "Line");
  popup->CountText = Ui::Label(body, "Count");
  popup->ValueText = Ui::Label(body, "Value");
  Ui::Action(body, "Confirm", "items.confirm", popup, &ItemNoticePopup::Confirm);
  popup->CloseButton = Ui::AddButton(body, "Close", "items.close");
  return popup;
}

bool ItemNoticePopup::Show(IEntity& entity) {
  // Redirects the back action to Close for as long as the popup is shown; Close gives it back.
  BackOverride::Take(this, &ItemNoticePopup::Close);
  Entity = entity.Share();
  // If the popup is already visible, only the entity changes and the opening animation does not
  // restart. Alpha begins at 0 so that the panel does not flash up before the animation fades it
  // in.
  if (!GetGameObject()->ActiveSelf()) {
    GetGameObject()->SetActive(true);
    GetComponent<CanvasGroup>()->Alpha = 0;
    GetComponent<Animator>()->SetTrigger(ShowTrigger);
  }
  GetComponent<Animator>()->SetInteger(VariantParam, 0);
  // Tells the caller whether the entity carries one of the two notice markers. The popup is shown
  // in both cases.
  return entity.HasComponentOf<NoticeMarker>() || entity.HasComponentOf<NoticeAltMarker>();
}

void ItemNoticePopup::Close() {
  BackOverride::Leave(*this);
  GetComponent<Animator>()->SetTrigger(HideTrigger);
}

void ItemNoticePopup::Confirm() {
  if (!EntityLookup::HasEntity(OfferedItemId)) return Close();  // it is no longer offered
  NoticeConfirmEvent confirmation;
  confirmation.Target = EntityLookup::GetEntityById(OfferedItemId).Share();
  // The event goes to the entity that the notice is about, while the offered item travels along as
  // Target.
  EngineAccess::NewEvent(confirmation).Attach(Entity).Schedule();
}

void ItemNoticePopup::SetValue(std::int64_t value) { ValueText->SetContent(FormatText(ValueFormat, value)); }

void ItemNoticePopup::Start() {
  started = true;
  CloseButton->OnClick.AddListener(this, &ItemNoticePopup::Close);
}

void ItemNoticePopup::Update() {
  if (InputNames::Button2Down()) Close();
}

void ItemNoticePopup::OnDisable() {
  // OnDisable can run before Start, when the popup was not in use yet, and the entity may have
  // been deleted while the popup was visible. Both cases are skipped.
  if (started && Entity && Entity->IsAlive()) Entity->RemoveComponentIfPresent<NoticeMarker>();
}

void ButtonPairPanel::Offer(GameObject& button, bool value) {
  // Showing a button also makes it pressable again, which undoes an earlier
  // SetInteractable(false).
  button.SetActive(value);
  button.GetComponent<Button>()->SetInteractable(value);
}
void ButtonPairPanel::SetButtons(bool a, bool b) {
  Offer(*ButtonA, a);
  Offer(*ButtonB, b);
}
void ButtonPairPanel::SetInteractable(bool value) {
  // Visibility stays as SetButtons left it.
  for (auto& button : {ButtonA, ButtonB}) button->GetComponent<Button>()->SetInteractable(value);
}

void CloseOnClick::Update() {
  // Reacts to a left or right click anywhere, not just on this object.
  if (!Blocked && Target && (Input::GetMouseButtonDown(0) || Input::GetMouseButtonDown(1))) Target->Close();
}

// The boxed value must hold a std::string; numbers have to be formatted by the caller.
void TextValueView::SetValue(const Boxed& value) { Text->SetContent(value.As<std::string>()); }

void CounterLabels::SetValues(std::int64_t first, std::int64_t second, std::vector<Ref<Animator>> background) {
  // The plus sign is fixed text: 5 becomes "+5" and 0 becomes "+0".
  FirstText->SetContent(FormatText("+{0}", first));
  SecondText->SetContent(FormatText("+{0}", second));
  // Runs after both texts are set, because it works on the current content of each label.
  for (auto& label : GetComponentsInChildren<Text>(true)) ItemUi::SetCapitals(label, label->Content());
  Show(std::move(background));
}

void ItemPopupView::FinishHide() {
  PopupBase::FinishHide();
  // Cleared once the popup is hidden, so the text does not vanish in view and the next opening
  // starts empty. Field is optional.
  if (Field) Field->SetText("");
}

Routine ItemPopupView::OpenInNextFrame() {
  // Open runs one frame later, so values set in the starting frame are already in place.
  co_await NextFrame();
  Open();
}

}  // namespace game
