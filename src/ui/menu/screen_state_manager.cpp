/*
 * Drives the menu's screens through an integer parameter of the animator on the same object.
 * SetState sends the engine event, sets the animator, stores the state and then tells the
 * listeners. While the animator cannot run, only the stored state changes, and OnEnable passes it
 * through SetState again. Overlays have their own animator flag, so they leave the screen's state
 * as it is.
 */
#include "ui/menu/screen_state_manager.h"

#include <algorithm>

#include "framework/engine/event_dispatch.h"
#include "framework/needs/log.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "services/boot/engine_access.h"
#include "ui/menu/animated_list_view.h"
#include "ui/menu/info_line_view.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/screen_state.h"
#include "ui/text/plural_forms.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

PerRun<Ref<ScreenStateManager>> instance;

// The two enums number the same screen differently, so a cast would not do: RoomList is 4 as a
// state but 24 as a code, and Home is -1 but 0. States without a code here, such as Store or
// Settings, give an empty result, and SetState then sends no ScreenEvent.
std::optional<ScreenCode> ScreenCodeOf(ScreenState state) {
  switch (state) {
    case ScreenState::RoomForm:
      return ScreenCode::RoomForm;
    case ScreenState::BattleModes:
      return ScreenCode::BattleModes;
    case ScreenState::OtherPlayers:
      return ScreenCode::OtherPlayers;
    case ScreenState::Message:
      return ScreenCode::Message;
    case ScreenState::Home:
      return ScreenCode::Home;
    case ScreenState::VehicleOverview:
      return ScreenCode::VehicleOverview;
    case ScreenState::RoomList:
      return ScreenCode::RoomList;
    case ScreenState::BattleResult:
      return ScreenCode::BattleResult;
    default:
      return {};
  }
}

}  // namespace

// The first OnEnable applies this value, so the menu starts at Home unless another state is set
// before.
ScreenStateManager::ScreenStateManager() : cachedState(ScreenState::Home) {}

// Must run before State and SetState, which use the animator without a null check.
void ScreenStateManager::Awake() {
  animator = GetComponent<Animator>();
  instance = Ref<ScreenStateManager>(this);
}

Ref<ScreenStateManager> ScreenStateManager::Instance() { return *instance; }

ScreenState ScreenStateManager::State() const {
  return animator->IsActiveAndEnabled() ? static_cast<ScreenState>(animator->GetInteger(StateParameter)) : cachedState;
}

// A state that is already set is not filtered out: the event and the notification go out again.
// The listeners come last, so one that calls State() gets the new state.
void ScreenStateManager::SetState(ScreenState state) {
  Log::LoggerOf<ScreenStateManager>().Format(LogLevel::Info, "The menu shows the screen {0}", state);
  if (auto code = ScreenCodeOf(state)) SendScreenEvent(*code);
  if (animator->IsActiveAndEnabled()) SetAnimatorState(state);
  cachedState = state;
  NotifyListeners(state);
}

void ScreenStateManager::SetAnimatorState(ScreenState state) {
  animator->SetInteger(StateParameter, static_cast<int>(state));
  animator->Update(0);  // activates the screen now, so that the screen is ready when it is first drawn
}

void ScreenStateManager::SendScreenEvent(int code) {
  EngineAccess::SendEvent(ScreenEvent(code), Engine->SharedTarget());
}

void ScreenStateManager::AddListener(const Ref<IScreenStateListener>& listener) {
  // A listener that is added twice is still called once per change.
  if (std::ranges::find(listeners, listener) == listeners.end()) listeners.push_back(listener);
}

void ScreenStateManager::NotifyListeners(int code) {
  std::erase_if(listeners, [](auto& listener) { return !listener; });
  // Iterates over a copy, because a callback may call AddListener, and growing the vector would
  // invalidate the loop's iterators.
  for (auto& listener : std::vector(listeners)) {
    // An earlier callback in this loop may have destroyed this listener, so it is checked again
    // after the cleanup above.
    if (listener) listener->OnScreenStateChanged(code);
  }
}

void ScreenStateManager::SetSecondaryAnimatorFlag(bool value) { animator->SetBool(SecondaryFlag, value); }

/// Applies the state that was set while the menu was hidden.
void ScreenStateManager::RestoreOnEnable() {
  SetState(cachedState);
  // Only a menu whose animator component was disabled needs it switched on and the canvas made
  // opaque.
  if (animator->Enabled()) return;
  animator->SetEnabled(true);
  GetComponent<CanvasGroup>()->Alpha = 1;
}

bool ScreenStateManager::IsMouseEvent(const GuiEvent* event) {
  if (!event) return false;
  switch (event->Type) {
    case EventType::MouseDown:
    case EventType::MouseUp:
    case EventType::MouseMove:
    case EventType::MouseDrag:
    case EventType::ContextClick:
    case EventType::MouseEnterWindow:
    case EventType::MouseLeaveWindow:
      return true;
    default:
      return false;
  }
}

void ScreenStateManager::ReportMouseActivity() {
  if (IsMouseEvent(GuiEvent::Current())) EventDispatch::ScheduleNew<MenuMouseActivityEvent>();
}

// The search includes inactive objects, so it can find a list that is already closed. The check of
// ActiveSelf keeps such a list from being closed again.
void ScreenStateManager::RefreshActiveList() {
  auto list = FindObjectOfType<AnimatedListView>(true);
  if (list->GetGameObject()->ActiveSelf()) list->Close();
}

void ScreenStateManager::SetOverlayShown(bool shown) {
  // Looks the animator up instead of using the stored reference, so this does not depend on Awake.
  GetComponent<Animator>()->SetBool(OverlayFlag, shown);
  NotifyListeners(ScreenState::Overlay);
}

// Does not lower the counts itself; the caller does that first. If either count is negative, both
// restart at 0, so A = -1 with B = 2 also hides the overlay. Listeners get the menu's real state
// even if another overlay is still open.
void ScreenStateManager::ReleaseOverlay() {
  if (OverlayCountA < 0 || OverlayCountB < 0) OverlayCountA = OverlayCountB = 0;
  if (OverlayCountA == 0 && OverlayCountB == 0) animator->SetBool(OverlayFlag, false);
  NotifyListeners(State());
}

std::string ScreenStateManager::PluralWord(int count) const {
  switch (PluralForms::FormFor(count)) {
    case PluralForm::Many:
      return PluralKeyMany.Text();
    case PluralForm::One:
      return PluralKeyOne.Text();
    case PluralForm::Few:
      return PluralKeyFew.Text();
  }
  // Reached only if FormFor returns a value other than the three forms above.
  throw InvalidOperationError("unknown plural form");
}

// The number goes in first and the plural word second, so a number placeholder inside the word
// would stay as it is.
std::string ScreenStateManager::FillCounter(const LocalizedKey& key, int count) const {
  return ReplaceAll(ReplaceAll(key.Text(), PluralForms::NumberPlaceholder, FormatNumber(count)),
                    PluralForms::WordPlaceholder, PluralWord(count));
}

void ScreenStateManager::ShowCounterNotice(int count) {
  CounterNotice->SetActive(true);
  auto tooltip = CounterNotice->GetComponent<TooltipSource>();
  // Starts from the tooltip's Key and not from its Text, because the placeholders are gone from
  // Text after the first call.
  tooltip->Text = FillCounter(tooltip->Key, count);
}
void ScreenStateManager::HideCounterNotice() { CounterNotice->SetActive(false); }

void ScreenStateManager::ShowCounterBadge(int count, bool raised) {
  const auto place = CounterBadge->GetComponent<RectTransform>();
  // Sets an absolute height and keeps X, so repeated calls do not move the badge further.
  place->SetAnchoredPosition({place->AnchoredPosition().X, raised ? -187.0f : -170.0f});
  InfoLineView::ShowText(CounterBadge, FillCounter(CounterBadgeKey, count));
}
void ScreenStateManager::HideCounterBadge() { CounterBadge->GetGameObject()->SetActive(false); }

}  // namespace game
