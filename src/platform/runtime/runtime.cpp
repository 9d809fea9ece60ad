/*
 * Drives a game from start to quit. Run paces real time and calls Frame, which advances the
 * clocks, catches up on fixed steps, and then runs updates, rendering and cleanup in a set order.
 * State is reached through static functions, so public entry points first call Enter to make their
 * own game current. A quit request ends the loop after the frame that made it.
 */
#include "platform/runtime/runtime.h"

#include <chrono>
#include <cmath>
#include <thread>

#include "platform/animation/frame_steps.h"
#include "platform/audio/frame_steps.h"
#include "platform/core/object_access.h"
#include "platform/core/run_state.h"
#include "platform/core/testing.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/frame_steps.h"
#include "platform/machine/application.h"
#include "platform/machine/console_log.h"
#include "platform/machine/frame_steps.h"
#include "platform/machine/preferences.h"
#include "platform/machine/quality.h"
#include "platform/machine/screen.h"
#include "platform/physics/frame_steps.h"
#include "platform/runtime/project.h"
#include "platform/runtime/speaker_view.h"
#include "platform/runtime/window_view.h"
#include "platform/ui/frame_steps.h"

namespace platform {
namespace {

void PublishTransfers(double seconds) {
  MachineSteps::PublishTransfers();
  Frame::FinishLoads();
  RunFilms(seconds);
}

// Runs between updates and late updates, so late updates see the animated poses of the same frame.
void Animate() {
  RunAnimators();
  RunLegacyAnimations();
  MoveParticles();
}

/// Returns the player's limit, or else the refresh rate of the display.
int FrameRate() {
  // The target rate counts only while VSyncCount is 0. A limit of zero or less falls back to the
  // display.
  const int limit = *QualitySettings::VSyncCount == 0 ? Application::TargetFrameRate() : 0;
  return limit > 0 ? limit : Screen::MainWindowDisplayInfo().RefreshRate;
}

void CleanUp() {
  Frame::CleanUp();
  MachineSteps::SavePreferences();
}

}  // namespace

Runtime::Runtime(RuntimeOptions options)
    : ownState(ObjectAccess::IsRunActive() ? std::make_unique<RunState>() : nullptr),
      state(ownState ? *ownState : RunState::Current()) {
  // Must come before the resets, which would otherwise clear the state of another game.
  Enter();
  ResetPerRun();
  Clocks() = {};
  Profiler::Enabled = false;
  ObjectAccess::ForgetLog();
  Random::SetSeed(static_cast<int>(options.Seed));
  SetUpProject();
  MachineSteps::BeginRun(std::move(options.Arguments), options.DataFolder, options.PreferencesFile);
  if (options.OpensWindow) view = WindowView::Open();
  if (view) speaker = SpeakerView::Open();
  ObjectAccess::IsRunActive() = true;
  if (!options.FirstScene.empty()) {
    SceneManager::LoadScene(options.FirstScene);
    // Called here so that the first frame already starts with the scene, not just the second.
    platform::Frame::ChangeScenes();
  }
}

Runtime::~Runtime() {
  Enter();
  // After Quit, this is the second EndRun for the same run, so it must tolerate repetition.
  ObjectAccess::EndRun();
  MachineSteps::EndRun();
  ResetPerRun();  // also destroys what static values of the game refer to
  for (LogLine& line : LogLines()) line.Context = nullptr;
  platform::Frame::FreeDead();
  ObjectAccess::IsRunActive() = false;
}

void Runtime::Enter() { state.Enter(); }

bool Runtime::Frame(float seconds) {
  Enter();
  if (hasQuit) return false;
  AdvanceClocks(seconds);
  MachineSteps::TakeInput();
  PublishTransfers(seconds);
  UiFrame::ProcessEvents();
  platform::Frame::CallStarts();
  RunFixedSteps();
  PhysicsSteps::ShowBodies();
  platform::Frame::CallUpdates();
  platform::Frame::RunDelayedCalls();
  platform::Frame::RunRoutines();
  Animate();
  platform::Frame::CallLateUpdates();
  UiFrame::UpdateCanvases();
  RenderCameras();
  UiFrame::CallGui();
  platform::Frame::RunEndOfFrameRoutines();
  platform::Frame::DestroyDoomed();
  platform::Frame::ChangeScenes();
  CleanUp();
  // The frame is completed before the quit takes effect, and this same call then returns false.
  if (platform::Frame::IsQuitRequested()) Quit();
  return !hasQuit;
}

void Runtime::AdvanceClocks(double seconds) {
  ClockTable& clocks = Clocks();
  ++clocks.FrameCount;
  clocks.Real += seconds;
  clocks.Unscaled += seconds;
  clocks.UnscaledDelta = seconds;
  // With a TimeScale of 0, game time stands still and no fixed steps fall due, while Real and
  // Unscaled go on.
  clocks.Delta = seconds * clocks.TimeScale;
  // The first frame has no earlier mean to blend. Later, a mean of 0.02 and a delta of 0.03 give
  // 0.022.
  clocks.SmoothDelta = clocks.FrameCount == 1 ? clocks.Delta : 0.8 * clocks.SmoothDelta + 0.2 * clocks.Delta;
  clocks.Now += clocks.Delta;
  clocks.Level += clocks.Delta;
  clocks.Behind += clocks.Delta;
  ForgetDraws();
  AdvanceAudio(seconds);
}

void Runtime::RunFixedSteps() {
  constexpr double rounding = 1e-6;  // 0.04 s as a float must give two steps of 0.02 s
  // The remainder carries over: 0.05 s with steps of 0.02 s gives two steps and leaves 0.01 s. The
  // clocks are read again each time because a step may change them.
  while (Clocks().Behind >= Clocks().FixedDelta - rounding) {
    Clocks().Behind -= Clocks().FixedDelta;
    FixedStep();
  }
}

void Runtime::FixedStep() {
  Enter();
  Clocks().Fixed += Clocks().FixedDelta;
  Clocks().IsInFixedStep = true;
  // Clears the flag on an exception too. It still holds while contacts are told.
  ScopeExit leave([] { Clocks().IsInFixedStep = false; });
  PhysicsSteps::ReturnBodies();
  platform::Frame::CallFixedUpdates();
  PhysicsSteps::Simulate(static_cast<float>(Clocks().FixedDelta));
  PhysicsSteps::TellContacts();
}

bool Runtime::Advance(float seconds, float step) {
  // Rounds to whole frames: 1 s in steps of 0.3 s runs three frames, or 0.9 s. The step must not
  // be zero.
  int frames = static_cast<int>(std::lround(seconds / step));
  for (int i = 0; i < frames; ++i) {
    if (!Frame(step)) return false;
  }
  return true;
}

void Runtime::Quit() {
  // Set first, so that a quit handler calling Frame gets false. Preferences are saved last to
  // include what the handlers changed.
  hasQuit = true;
  ObjectAccess::CallQuit();
  Guarded({}, [] { Application::Quitting().Invoke(); });
  ObjectAccess::EndRun();
  PlayerPrefs::Save();
}

int Runtime::Run() {
  Enter();
  constexpr int unseenFrameRate = 10;
  using Clock = std::chrono::steady_clock;
  DrawLog::Recording = false;
  ConsoleLog log(Application::ConsoleLogPath());
  Clocks().RunsByItself = true;
  auto last = Clock::now();
  for (auto next = last;;) {
    int rate = FrameRate();
    if (view && !view->IsSeen() && !*Screen::KeepsAwake) rate = std::min(rate, unseenFrameRate);
    std::chrono::duration<double> pace(1.0 / rate);
    const auto step = std::chrono::duration_cast<Clock::duration>(pace);
    // With steps of 10 ms, a frame due at 110 ms but reached at 125 ms starts at once, and the
    // next is due at 135 ms.
    next = std::max(next + step, Clock::now());  // frames after a late one are not shortened
    std::this_thread::sleep_until(next);
    auto now = Clock::now();
    double seconds = std::chrono::duration<double>(now - std::exchange(last, now)).count();
    if (Clocks().CaptureDelta > 0) seconds = Clocks().CaptureDelta;
    if (view) view->BeginFrame();
    // The cap keeps a long stall from causing a burst of fixed steps. It applies to CaptureDelta
    // as well.
    if (!Frame(static_cast<float>(std::min(seconds, Clocks().MaximumDelta)))) break;
    if (view) view->EndFrame();
    if (speaker) speaker->EndFrame();
  }
  return platform::Frame::ExitCode();
}

}  // namespace platform
