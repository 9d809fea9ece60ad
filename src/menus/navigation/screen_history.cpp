// Implements the history of the menu's screens, and the functions that open screens.

#include <algorithm>

#include "framework/engine/event_dispatch.h"
#include "framework/needs/log.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"

namespace game {
namespace {

struct MenuNode : Node {
  Has<ScreenStateManager> Manager;
};

void Run(const std::function<void()>& action) {
  if (action) action();
}

// An entry without an open action is an error, unlike the other actions, which `Run` skips when
// they are empty.
void Open(const std::shared_ptr<ScreenHistoryEntry>& entry) {
  if (!entry->OnOpen) ThrowNullReference("action that opens " + entry->Key);
  entry->OnOpen();
}

}  // namespace

// Leaves the current screen, cuts the history back to before an earlier visit of the same key, and
// opens the new entry. With the history Home, Store and the remembered current screen Settings,
// opening Store first appends Settings, then erases from Store on, so only Home remains.
void ScreenStateManager::Navigate(ScreenHistoryEntry opened, bool remember) {
  auto entry = std::make_shared<ScreenHistoryEntry>(std::move(opened));
  // Opening the current key again neither runs `OnLeave` nor adds to the history. The local copy
  // keeps the old entry alive while its action runs.
  if (Entry left = current; left && left->Key != entry->Key) {
    Run(left->OnLeave);
    // The flag still describes the screen being left; it is overwritten for the new one further
    // down.
    if (isCurrentRemembered) history.push_back(left);
  }
  auto earlier = std::ranges::find(history, entry->Key, [](const Entry& e) { return e->Key; });
  history.erase(earlier, history.end());

  Log::LoggerOf<ScreenStateManager>().Format(LogLevel::Info, "Opening the menu screen {0}", entry->Key);
  // Set before the entry opens, so that an `OnOpen` that calls `SetReturnAction` reaches the new
  // entry.
  current = entry;
  isCurrentRemembered = remember;
  Open(entry);
  RefreshBackButton();
}

// A lock stops the back step unless an override has taken it over.
void ScreenStateManager::Back() {
  if (BackOverride::IsTaken() || !isLocked) GoBack();
}

void ScreenStateManager::GoBack() {
  if (BackOverride::Run() || State() == ScreenState::EnteringBattle) return;
  // For example, the message state is set without an entry. If Store is current then, its key
  // differs from the shown state, and going back opens Store again instead of the entry before it.
  if (current && !IsCurrentEntryInState()) return Reopen();  // another screen was shown on top of the current one
  if (!current || history.empty()) return ClearHistoryAndGoHome();

  Entry left = current;
  Run(left->OnLeave);
  Run(left->OnBack);
  if (history.empty()) return;  // `OnLeave` or `OnBack` has opened another screen
  Entry entry = current = history.back();
  history.pop_back();
  Run(entry->OnReturn);
  Open(entry);
  RefreshBackButton();
}

// Opens the current entry again without `OnLeave` and without touching the history.
void ScreenStateManager::Reopen() {
  if (!current) return GoHome();
  Entry entry = current;
  Run(entry->OnReturn);
  Open(entry);
  RefreshBackButton();
}

void ScreenStateManager::SetReturnAction(std::function<void()> action) {
  if (!current) ThrowNullReference("current screen");
  current->OnReturn = std::move(action);
}

// A key that is no state name, such as that of a named screen, cannot be compared and counts as
// being in state.
bool ScreenStateManager::IsCurrentEntryInState() const {
  if (!current) ThrowNullReference("current screen");
  auto state = ParseName<ScreenState>(current->Key);
  return !state || *state == State();
}

void ScreenStateManager::RefreshBackButton() {
  ScreenState state = State();
  BackButton->SetActive(state != ScreenState::Home && state != ScreenState::Store && HasHistory());
}

void ScreenStateManager::ResetHistory() {
  current = nullptr;
  history.clear();
}

// `OnLeave` runs here because the reset drops the current entry, so `Navigate` finds nothing to
// leave when home opens.
void ScreenStateManager::ClearHistoryAndGoHome() {
  if (Entry left = current) Run(left->OnLeave);
  ResetHistory();
  SendHomeEventIfNeeded();
  GoHome();
}

void ScreenStateManager::SendHomeEventIfNeeded() {
  if (!IEngine::Select<MenuNode>().empty()) return;
  EngineAccess::CallEngineGenericWithArg<MenuEntityRequest>(Engine->SharedTarget());
}

// Without `remember`, only the state changes: the current entry and the history stay, which lets
// `GoBack` return to that entry.
void ScreenStateManager::GoToState(ScreenState state, bool remember) {
  if (remember) {
    Navigate({.Key = platform::ToText(state), .OnOpen = Call(&ScreenStateManager::SetState, state)}, true);
  } else {
    SetState(state);
    RefreshBackButton();
  }
}

void ScreenStateManager::ToggleState(ScreenState state, bool remember) {
  if (State() == state) {
    GoHome();
  } else {
    GoToState(state, remember);
  }
}

void ScreenStateManager::EnterState6() {
  GoToState(ScreenState::BattleResult, false);
  // Must come last, since `GoToState` refreshes the button and could show it again.
  BackButton->SetActive(false);
}

void ScreenStateManager::EnterState7() { GoToState(ScreenState::EnteringBattle, false); }

void ScreenStateManager::ShowMessageState(std::string_view message) {
  // An empty message keeps the text that was set before.
  if (!message.empty()) MessageText->SetContent(message);
  GoToState(ScreenState::Message, false);
}

void ScreenStateManager::GoToStateMinus21() { GoToState(ScreenState::RoomForm, true); }
void ScreenStateManager::GoToStateMinus20() { GoToState(ScreenState::BattleModes, true); }
void ScreenStateManager::GoToState2() { GoToState(ScreenState::ItemTabs, false); }

void ScreenStateManager::GoHome() {
  Navigate({.Key = platform::ToText(ScreenState::Home), .OnOpen = Call(&ScreenStateManager::OnHomeOpened)}, true);
}
void ScreenStateManager::OnHomeOpened() {
  EventDispatch::ScheduleNew<HomeScreenShownEvent>();
  SetState(ScreenState::Home);
}

void ScreenStateManager::OpenStateThreeEntry() { GoToState(ScreenState::Store, true); }

void ScreenStateManager::ToggleStateThreeEntry() {
  if (animator->GetInteger(StateParameter) == static_cast<int>(ScreenState::Store)) {
    GoHome();
  } else {
    OpenStateThreeEntry();
  }
}

void ScreenStateManager::GoHomeOrOpenAlternate() {
  ScreenState state = State();
  // Relies on the order of the enum: each state from VehicleOverview up to ItemTabs counts as
  // being there.
  const bool isThere = state >= ScreenState::VehicleOverview && state <= ScreenState::ItemTabs;
  isThere ? GoHome() : OpenAlternate();
}
void ScreenStateManager::OpenAlternate() {
  Navigate(
      {.Key = platform::ToText(ScreenState::VehicleOverview), .OnOpen = Call(&ScreenStateManager::OnAlternateOpened)},
      true);
}
void ScreenStateManager::OnAlternateOpened() {
  // The flag suppresses one event and is reset by the same step, so the next opening sends the
  // event again.
  if (!std::exchange(SkipNextHomeEvent, false)) EventDispatch::ScheduleNew<HomeScreenShownEvent>();
  SetState(ScreenState::VehicleOverview);
}

void ScreenStateManager::ToggleStateMinus5Entry() {
  if (State() == ScreenState::Settings) return GoBack();
  Navigate({.Key = platform::ToText(ScreenState::Settings), .OnOpen = Call(&ScreenStateManager::EnterStateMinus5)},
           true);
  // Overrides the refresh in `Navigate`, which hides the button if there is no history. Going back
  // works even then, as `GoBack` falls through to home.
  BackButton->SetActive(true);
}
void ScreenStateManager::EnterStateMinus5() {
  SetAnimatorState(ScreenState::Settings);
  SetState(ScreenState::Settings);
}

void ScreenStateManager::RegisterNamedScreen(std::string_view name, const Ref<Animator>& screen) {
  namedScreens[std::string(name)] = screen;
}

void ScreenStateManager::OpenNamedScreen(std::string_view name, bool remember) {
  auto* screen = namedScreens.Find(name);
  // Thrown before `Navigate`, so an unknown name leaves the current screen and the history as they
  // were.
  if (!screen) throw ArgumentError("no menu screen is registered with the name " + std::string(name));
  Navigate({.Key = std::string(name),
            .OnOpen =
                [self = Ref<ScreenStateManager>(this), screen = *screen] {
                  self->SetState(ScreenState::NamedScreen);
                  screen->GetGameObject()->SetActive(true);
                  screen->SetBool(ShownFlag, true);
                },
            .OnLeave = [screen = *screen] { screen->SetBool(ShownFlag, false); }},
           remember);
}

}  // namespace game
