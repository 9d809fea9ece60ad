/*
 * Keeps the window and display values of a run in one table, which the getters read and most
 * setters change at once. ScreenData hands out the table itself, so input code can update it too.
 * A move to another display is different: MoveMainWindowTo only queues it, and TakeInput later
 * calls MoveWindow, which changes the display and completes the operation that the caller holds.
 */
#include "platform/machine/screen.h"

#include <algorithm>

#include "platform/core/time.h"
#include "platform/machine/frame_steps.h"
#include "platform/machine/testing.h"

namespace platform {
namespace {

struct WindowMove {
  DisplayInfo Target;
  std::shared_ptr<AsyncOperation> Operation;
};
struct ScreenState {
  ScreenTable Values;
  std::vector<ResolutionCall> Calls;
  std::vector<WindowMove> Moves;
};
PerRun<ScreenState> state;

DisplayInfo& CurrentDisplay() { return At(state->Values.Displays, state->Values.Display); }

}  // namespace

ScreenTable& ScreenData() { return state->Values; }
std::vector<ResolutionCall>& ResolutionCalls() { return state->Calls; }

std::string Resolution::ToText() const {
  // The rate is a fraction: 60000 / 1001 is shown as 59.94. A denominator of 0 gives a rate of 0.
  double rate = RefreshDenominator ? static_cast<double>(RefreshNumerator) / RefreshDenominator : 0;
  return FormatText("{0} x {1} @ {2:0.##}Hz", Width, Height, rate);
}

int Screen::Width() { return ScreenData().Width; }
int Screen::Height() { return ScreenData().Height; }
bool Screen::FullScreen() { return ScreenData().Mode != FullScreenMode::Windowed; }
void Screen::SetFullScreen(bool value) {
  // Every mode except Windowed counts as full screen, so setting true again keeps the present mode
  // instead of replacing it with FullScreenWindow.
  if (value != FullScreen()) ScreenData().Mode = value ? FullScreenMode::FullScreenWindow : FullScreenMode::Windowed;
}
bool Screen::IsMaximized() { return ScreenData().IsMaximized; }
void Screen::SetMaximized(bool value) { ScreenData().IsMaximized = value; }
std::vector<Resolution> Screen::Resolutions() { return ScreenData().Resolutions; }
float Screen::Scale() { return ScreenData().Scale; }
float Screen::Dpi() { return ScreenData().Dpi; }

Resolution Screen::CurrentResolution() {
  return FullScreen() ? Resolution{Width(), Height()} : Resolution{CurrentDisplay().Width, CurrentDisplay().Height};
}

void Screen::SetResolution(int width, int height, FullScreenMode mode, int refreshRate) {
  // Records the arguments as given: a width of 0 stays 0 here, while ScreenData gets 1.
  if (!Clocks().RunsByItself) state->Calls.push_back({width, height, mode, refreshRate});
  ScreenData().Width = std::max(1, width);
  ScreenData().Height = std::max(1, height);
  ScreenData().Mode = mode;
  ScreenData().IsMaximized = false;
}
void Screen::SetResolution(int width, int height, bool fullScreen, int refreshRate) {
  SetResolution(width, height, fullScreen ? FullScreenMode::FullScreenWindow : FullScreenMode::Windowed, refreshRate);
}

DisplayInfo Screen::MainWindowDisplayInfo() { return CurrentDisplay(); }
std::vector<DisplayInfo> Screen::GetDisplayLayout() { return ScreenData().Displays; }

std::shared_ptr<AsyncOperation> Screen::MoveMainWindowTo(const DisplayInfo& display, Vector2 position) {
  auto operation = std::make_shared<AsyncOperation>();
  state->Moves.push_back({display, operation});
  return operation;
}

void MachineParts::MoveWindow() {
  // The list is emptied first, so code that runs on completion can queue another move without
  // changing the list in this loop.
  for (auto& move : std::exchange(state->Moves, {})) {
    auto& displays = ScreenData().Displays;
    // Searched only now, because the displays may have changed since the request.
    auto target = std::find(displays.begin(), displays.end(), move.Target);
    if (target == displays.end()) {
      Debug::LogError("The window cannot move to " + move.Target.Name + ", which is not connected");
    } else {
      ScreenData().Display = target - displays.begin();
    }
    // Completes after a failure too, so that code waiting for the operation can continue.
    Guarded({}, [&] { move.Operation->Complete(); });
  }
}

int Display::SystemWidth() { return CurrentDisplay().Width; }
int Display::SystemHeight() { return CurrentDisplay().Height; }

}  // namespace platform
