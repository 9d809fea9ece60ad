/*
 * Runs the window that asks whether to leave the battle, and builds it for the battle screen. Show
 * takes over the cursor and the input, marks the subject as having an open dialog and picks the
 * texts. Close gives the cursor back at once but only starts the fade-out; when that ends, the
 * window is deactivated and OnDisable undoes the rest. The subject carries the marker and gets the
 * confirmation, while the context gets the closed event.
 */
#include "battle/hud/confirm_dialog.h"

#include "battle/hud/hud_canvases.h"
#include "battle/input/cursor_rules.h"
#include "battle/input/input_binding.h"
#include "battle/input/input_service.h"
#include "framework/entity.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "services/application/input_names.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/popups/popup_window.h"

namespace game {

REGISTER(LeavingCountsMarker);
REGISTER(DialogConfirmedEvent);

void BattleConfirmDialog::Start() {
  ConfirmButton->OnClick.AddListener(this, &BattleConfirmDialog::Confirm);
  CancelButton->OnClick.AddListener(this, &BattleConfirmDialog::Close);
}

void BattleConfirmDialog::Show(IEntity& asked, IEntity& listener, std::uint8_t variant, bool opponentsRemain,
                               bool isSpecial) {
  subject = asked.Share();
  context = listener.Share();
  Input->DeactivateContext(InputContexts::MouseLook);
  SaveAndReleaseCursor();
  Input->BlockInput();
  openedIn = Time::FrameCount();
  GetGameObject()->SetActive(true);
  GetComponent<Animator>()->SetBool(ShownFlag, true);
  // The button can still be in the look it had when the dialog closed, so its animator is put back
  // to normal before the button is selected.
  if (auto look = CancelButton->GetComponent<Animator>(); look && !look->Controller.IsEmpty()) {
    look->ResetTrigger(HighlightedTrigger);
    look->SetTrigger(NormalTrigger);
  }
  CancelButton->Select();
  // Shows which button is selected, because the player can choose with the keys, too.
  if (auto system = EventSystem::Current()) system->ShowsSelection = true;
  // While this marker exists, the handlers of CursorLockSystem that react to focus, a new vehicle
  // or a returned cursor do not lock the cursor again.
  asked.AddComponentIfAbsent<DialogOpenMarker>();

  UiExt::SetActive(*ModeHiddenElement, false);
  UiExt::SetActive(*NormalOnlyElement, !isSpecial);
  StatusText->SetColor(isSpecial ? SpecialColor : NormalColor);
  if (isSpecial) {
    ShowSpecialTexts();
  } else {
    ShowNormalTexts(variant, opponentsRemain, listener.HasComponentOf<LeavingCountsMarker>());
  }
}

void BattleConfirmDialog::ShowSpecialTexts() const {
  StatusText->SetContent(At(Texts, 8).Text());
  InfoText->SetContent(At(Texts, 9).Text());
  HintText->SetContent(At(Texts, 10).Text());
  UiExt::SetActive(*ExtraText, false);
  TitleText->SetContent(At(Texts, 1).Text());
}

// The variant must be 0 or 1, because it is added to an index: 3 + 0 and 3 + 1 are information
// texts, but 3 + 2 would already be a hint.
void BattleConfirmDialog::ShowNormalTexts(std::uint8_t variant, bool opponentsRemain, bool isRated) const {
  // With variant 0, a rated battle and remaining opponents, the dialog shows title 0, information
  // 3, hint 5 and the extra text. With variant 1 in the same battle it shows title 1, information
  // 4 and hint 6, without the extra text.
  const bool costs = variant == 0 && isRated;
  StatusText->SetContent(At(Texts, 7).Text());
  UiExt::SetActive(*InfoText, isRated);
  InfoText->SetContent(At(Texts, 3 + variant).Text());
  HintText->SetContent(At(Texts, costs ? 5 : 6).Text());
  TitleText->SetContent(At(Texts, costs && opponentsRemain ? 0 : 1).Text());
  UiExt::SetActive(*ExtraText, costs && opponentsRemain);
}

void BattleConfirmDialog::SaveAndReleaseCursor() {
  // Saves the state only on the first call since the last Close. A second call would otherwise
  // save the released cursor, and Close could not bring back the locked one.
  if (!std::exchange(hasReleasedCursor, true)) {
    savedLockState = Cursor::LockState;
    wasCursorVisible = Cursor::Visible;
  }
  Cursor::LockState = CursorLockMode::None;
  Cursor::Visible = true;
}

void BattleConfirmDialog::RestoreCursor() const {
  Cursor::LockState = savedLockState;
  Cursor::Visible = wasCursorVisible;
}

// Does not deactivate the window itself: clearing the flag starts the closing clip, which does.
// Input therefore stays blocked until the fade is over.
void BattleConfirmDialog::Close() {
  if (GetGameObject()->ActiveInHierarchy()) GetComponent<Animator>()->SetBool(ShownFlag, false);
  hasReleasedCursor = false;
  RestoreCursor();
}

void BattleConfirmDialog::Confirm() {
  // Sent before Close, so that the subject hears of the confirmation before the context hears that
  // the dialog is closed.
  EngineAccess::SendEventToOwnEntity<DialogConfirmedEvent>(subject);
  Close();
}

void BattleConfirmDialog::Update() {
  if (InputNames::Button2Down() && Time::FrameCount() != openedIn) Close();
  ConfirmButton->SetInteractable(true);
  CancelButton->SetInteractable(true);
}

void BattleConfirmDialog::OnDisable() {
  // A window that was never shown has no subject and has blocked nothing. Show sets subject and
  // context together, so one null check covers both. Either entity can be gone by now, for example
  // when the battle ends under an open dialog, so each is checked before use.
  if (!isArmed || !subject || !Input) return;
  Input->UnblockInput();
  if (subject->IsAlive()) subject->RemoveComponentIfPresent<DialogOpenMarker>();
  if (context->IsAlive()) EngineAccess::SendEventToOwnEntity<DialogClosedEvent>(context);
}

namespace {

void BuildDialog(GameObject& object) {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.2f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
  // The deactivation at the end of this clip is what leads to OnDisable. Without it, the input
  // would stay blocked and the marker would stay on the subject.
  clips.State("Closing", 0.2f).Unless(ShownFlag).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
  Ui::Place(object, {0.5f, 0.5f}, {0, 0}, {600, 360});
  MakeWindow(object);
  FitHeight(object);
  object.AddComponent<CanvasGroup>();
  object.AddComponent<Animator>()->Controller = clips;

  auto dialog = object.AddComponent<BattleConfirmDialog>();
  // The order of the roles fixes the indexes that the Show methods use, so a new text belongs at
  // the end.
  for (const char* role : {"TitleDeserter", "Title", "Detail", "Info", "InfoLateJoiner", "HintPenalty", "Hint",
                           "Status", "StatusSpecial", "InfoSpecial", "HintSpecial"}) {
    dialog->Texts.push_back({std::string("hudLeave") + role});
  }
  dialog->TitleText = Ui::Title(object, "Title");
  // The detail label is also the element that Show hides each time.
  dialog->ModeHiddenElement = dialog->DetailText = Ui::Label(object, "Detail", "hudLeaveDetail");
  dialog->StatusText = Ui::Label(object, "Status");
  dialog->InfoText = Ui::Label(object, "Info");
  dialog->HintText = Ui::Label(object, "Hint");
  dialog->ExtraText = Ui::Label(object, "Extra", "hudLeaveExtra");
  dialog->NormalOnlyElement = Ui::Add<Image>(object, "Warning", [](Image& line) {
    line.SetColor(UiSurface::Warning);
    // Keeps the strip out of the column of texts, so that it can lie across the top edge of the
    // window, 4 units high.
    line.GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    Ui::Span(*line.GetGameObject(), {0, 1}, {1, 1});
    line.GetRectTransform()->SetSizeDelta({0, 4});
  });
  Ui::Row(object, "Buttons", [&](GameObject& row) {
    BoxLayout::KeepHeight(row, 56);
    dialog->ConfirmButton = Ui::AddButton(row, "Leave", "hudLeaveConfirm");
    dialog->CancelButton = Ui::MakeMain(Ui::AddButton(row, "Stay", "hudLeaveCancel"));
  });
}

void BuildDialogHolder(GameObject& screen) {
  Ui::Child(screen, "LeaveDialog", [](GameObject& holder) {
    Ui::OwnEntity(holder);
    Ui::Hidden(holder, "Window", &BuildDialog);
  });
}
const bool isPart = HudCanvases::OnScreen(&BuildDialogHolder, 110);

}  // namespace
}  // namespace game
