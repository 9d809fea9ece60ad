/*
 * These popups count down, keep the back action of the menu locked while open, and end by closing
 * or with an answer. Update advances the time and calls the virtual Expire, which closes a plain
 * popup but declines a question. An answer closes the popup first and then goes as an event to the
 * popup's own entity. AddParts has to run before Show, because it creates the text, the time bar
 * and the animator that Show uses.
 */
#include "account/notices/timed_popups.h"

#include "account/notices/level_up_animator.h"
#include "battle/input/key_binding_screen.h"
#include "framework/engine/system_target.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "platform/machine/input.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "services/application/input_names.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/gauges/fill_bar.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/footer_areas.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/text_input/text_focus.h"

namespace game {

static void LockBack() {
  if (const auto menu = ScreenStateManager::Instance()) menu->Lock();
}

/// Unlocks the back action, unless another popup is still open.
static void ReleaseBack(const FadingPopup& ended) {
  // The ended popup is skipped because it still counts as open when OnDisable calls this. With two
  // open popups, closing the first returns here and closing the second unlocks the menu.
  for (const Ref<FadingPopup>& popup : Object::FindObjectsOfType<FadingPopup>()) {
    if (popup != &ended && popup->Open) return;
  }
  if (const auto menu = ScreenStateManager::Instance()) menu->Unlock();
}

void FadingPopup::AddParts() {
  GameObject& object = *GetGameObject();
  FooterAreas().Question.Place(object);
  UiSurface::Window(object);
  object.AddComponent<CanvasGroup>();
  object.AddComponent<Animator>()->Controller = PopupClips(&FadingPopup::OnHidden);
  Text = Ui::Label(object, "Text");
  Text->SetAlignment(TextAnchor::MiddleCenter);
  TimeFill = FillBar::AddFill(object, "Time", UiSurface::Main);
  TimeFill->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Bottom, 0, 4);
  // Keeps the column from arranging the bar like a line of text, so it stays on the bottom edge.
  TimeFill->GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  const auto column = object.GetComponent<VerticalLayoutGroup>();
  // Without vertical padding, two lines just fit.
  column->SetPadding({static_cast<int>(Gap::Inside), static_cast<int>(Gap::Inside), 0, 0});
  column->SetChildForceExpandHeight(false);
  column->SetChildAlignment(TextAnchor::MiddleCenter);
}

void FadingPopup::Show(std::string_view text) {
  Open = true;
  SetElapsed(0);
  LockBack();
  Text->SetContent(text);
  GetGameObject()->SetActive(true);
  SetShown(true);
}

// `Open` is cleared first, which makes later calls harmless to the lock and lets listeners see
// that the popup has ended. The object stays for HideTime, so the hiding animation can play.
void FadingPopup::Close() {
  if (!std::exchange(Open, false)) return;
  SetShown(false);
  ReleaseBack(*this);
  Destroy(GetGameObject(), HideTime);
}

// With a duration of 20, 5 elapsed seconds leave the bar at 0.75. Duration has to be above zero
// because it is the divisor.
void FadingPopup::SetElapsed(float seconds) {
  Elapsed = seconds;
  TimeFill->SetFillAmount(1 - seconds / Duration);
}

void FadingPopup::SetShown(bool value) {
  shown = value;
  GetComponent<Animator>()->SetBool(ShownFlag, value);
}

// The check keeps the object active if the popup was shown again before the hiding clip ended.
void FadingPopup::OnHidden() {
  if (!shown) GetGameObject()->SetActive(false);
}

void FadingPopup::Update() {
  SetElapsed(Elapsed + Time::DeltaTime());
  // A closed popup may pass this point in more than one frame. That has no effect, because both
  // Close and Answer check `Open`.
  if (Elapsed > Duration) Expire();
}

// Covers a popup that is disabled without Close, for example with its menu; otherwise the back
// action would stay locked. `Open` remains true, which tells the request system that there was no
// answer.
void FadingPopup::OnDisable() {
  if (Open) ReleaseBack(*this);
}

Ref<TimedQuestionPopup> TimedQuestionPopup::Build(GameObject& parent, std::string_view name) {
  constexpr Vector2 answersSize = {120, 40};
  const Ref<GameObject> object = Ui::Column(parent, name);
  // Inactive before the component is added, so that Awake does not look for the buttons before
  // they exist.
  object->SetActive(false);
  Ui::OwnEntity(*object);
  const Ref<TimedQuestionPopup> popup = object->AddComponent<TimedQuestionPopup>();
  popup->AddParts();
  UiSurface::Frame(*object, UiSurface::Main);
  object->GetComponent<VerticalLayoutGroup>()->SetSpacing(0);  // so that hidden parts take no space
  Ui::Row(*object, "Line", [&](GameObject& line) {
    BoxLayout::Line(line);
    // AddParts put the label directly into the column. Moving it into the row places the question
    // beside the answers.
    popup->Text->GetTransform()->SetParent(line.GetTransform(), false);
    popup->Text->SetAlignment(TextAnchor::MiddleLeft);
    popup->Text->SetLineBreaks(false);
    BoxLayout::TakeRest(*popup->Text->GetGameObject());
    GameObject& answers = *(popup->InfoOnlyObject = Ui::Row(line, "Answers"));
    BoxLayout::KeepSize(answers, answersSize);
    popup->AcceptButton = ButtonLook::IconOnly(Ui::AddButton(answers, "Accept", "request.accept"), "check");
    popup->DeclineButton = ButtonLook::IconOnly(Ui::AddButton(answers, "Decline", "request.decline"), "close");
    popup->AnswerObject = Ui::Label(line, "Keys", "request.keys")->GetGameObject();
  });
  return popup;
}

void TimedQuestionPopup::Awake() {
  AcceptButton->OnClick.AddListener(this, &TimedQuestionPopup::Accept);
  DeclineButton->OnClick.AddListener(this, &TimedQuestionPopup::Decline);
}

void TimedQuestionPopup::Show(std::string_view text, bool answerable) {
  FadingPopup::Show(text);
  Answerable = answerable;
  // Both buttons start disabled, and Update enables them after ReactionTime.
  for (const auto& button : {AcceptButton, DeclineButton}) button->SetInteractable(false);
  InfoOnlyObject->SetActive(!answerable);
  AnswerObject->SetActive(answerable);
  if (Sound) Sound->Play();
  if (const auto sounds = GetComponent<RandomClipPlayer>()) sounds->Play();
}

// Checking `Open` limits a question to one answer, even if a click and the timeout meet in one
// frame. The entity can still be reached after Close, because the object is destroyed later.
void TimedQuestionPopup::Answer(EcsEvent&& answer) {
  if (!Open) return;
  Close();
  const auto holder = GetComponent<EntityBehaviour>();
  if (holder && holder->Entity) EngineAccess::SendEvent(answer, *holder->Entity);
}

bool TimedQuestionPopup::KeyInputBlocked() {
  KeyInputBlockedQuery query;
  EngineAccess::SendEvent(query, *SystemTarget::Create());
  // Handlers write into the query itself. If none does, the keys are free.
  return query.Blocked;
}

void TimedQuestionPopup::Update() {
  FadingPopup::Update();
  for (const auto& button : {AcceptButton, DeclineButton}) button->SetInteractable(Elapsed > ReactionTime);
  // The query is sent to other systems, so it comes last, after a key press and `Answerable` have
  // been confirmed.
  auto isPressed = [this](KeyCode key) { return Input::GetLetterDown(key) && Answerable && !KeyInputBlocked(); };
  // Remembers the previous frame too: the press that closes a window may be seen here when the
  // window is already gone, and must not decline the question as well. Stands before the return
  // below so that the value stays current.
  const bool wasBehindWindow = std::exchange(isBehindWindow, BackOverride::IsTaken());
  if (KeyBindingRow::IsAnyListening()) return;
  const bool isKeyForOthers = wasBehindWindow || isBehindWindow || TextFocus::IsEditingText();
  // Works for questions with buttons too, as `Answerable` is not asked here.
  if (InputNames::Button2Down() && !isKeyForOthers) return Decline();
  if (isPressed(KeyCode::Y)) return Accept();
  if (isPressed(KeyCode::N)) Decline();
}

}  // namespace game
