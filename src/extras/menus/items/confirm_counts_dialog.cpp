/*
 * Builds and runs the popup that asks the player to confirm an exchange of two amounts. Show
 * stores the amounts and writes them into the labels; Confirm sends the stored amounts to the
 * entity of the dialog. Cancelling closes the dialog too, and can then lead into a tutorial hint.
 */
#include "extras/menus/items/confirm_counts_dialog.h"

#include "framework/scene/entity_behaviour.h"
#include "menus/items/item_ui.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"
#include "ui/numbers/number_text.h"
#include "ui/popups/popup_window.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

REGISTER(CountsConfirmedEvent);

Ref<ConfirmCountsDialog> ConfirmCountsDialog::Build(GameObject& object) {
  MakePopup(object)->Controller = PopupClips(&PopupBase::FinishHide);
  auto dialog = object.AddComponent<ConfirmCountsDialog>();
  GameObject& body = ItemUi::DialogBody(object);
  dialog->CountTextA = Ui::Label(body, "Give");
  dialog->CountTextB = Ui::Label(body, "Get");
  Ui::MakeMain(Ui::Action(body, "Confirm", "items.confirm", dialog, &ConfirmCountsDialog::Confirm));
  // Cancel goes through ShowHint, which closes the dialog before it decides whether there is a
  // hint.
  Ui::Action(body, "Cancel", "items.purchase.cancel", dialog, &ConfirmCountsDialog::ShowHint);
  return dialog;
}

void ConfirmCountsDialog::Show(std::int64_t countA, std::int64_t countB) {
  // Confirm sends these fields, not the label texts, so they must be set along with the texts.
  CountA = countA;
  CountB = countB;
  CountTextA->SetContent(FormatText(CountKeyA.Text(), NumberText::FormatLong(countA)));
  CountTextB->SetContent(FormatText(CountKeyB.Text(), NumberText::FormatLong(countB)));
  Show();
}

void ConfirmCountsDialog::Confirm() {
  Close();
  // Without an entity the dialog just closes and no event is sent.
  if (auto holder = GetComponent<EntityBehaviour>(); holder && holder->Entity)
    EngineAccess::SendEvent(CountsConfirmedEvent(CountA, CountB), *holder->Entity);
}

void ConfirmCountsDialog::ShowHint() {
  Close();
  // Past this check HintButton is used directly, so a dialog with a hint key also needs a button
  // to point to.
  if (!GetComponent<EntityBehaviour>() || HintKey.Key.empty()) return;
  auto hint = std::make_shared<TutorialStepData>();
  hint->Kind = StepKind::WaitForButton;
  hint->Text = HintKey.Text();
  hint->Anchor = HintTarget;
  hint->Button = HintButton->GetComponent<Button>();  // clicking this button is the only way to end the hint
  TutorialOverlay::Instance()->AllowButton(hint->Button);
  TutorialOverlay::Instance()->Show(hint, true, {HintButton});
}

}  // namespace game
