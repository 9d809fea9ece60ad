/*
 * Measures frame rates in two separate ways. The meter sums up the rates of frames in Update,
 * turns the sum into a text and a colour once per interval, and draws these in OnGUI. An option
 * system creates the meter's object when it is first wanted and later only switches it on and off.
 * The smoother shares no state with the meter and keeps its own history of durations.
 */
#include "devtools/performance/frame_rate_meter.h"

#include <algorithm>
#include <numeric>

#include "framework/system.h"
#include "model/options/graphics_flags.h"
#include "model/options/option_events.h"
#include "platform/machine/application.h"
#include "platform/machine/screen.h"

namespace game {

void FrameRateMeter::Start() {
  if (SetsTargetFrameRate) Application::SetTargetFrameRate(TargetFrameRate);
  TimeLeft = UpdateInterval;
}

void FrameRateMeter::Update() {
  if (Input::GetKeyUp(ToggleKey)) {
    const bool wasVisible = Visible;
    // Restart sets Visible to true, so the old value is saved before it and the opposite is
    // written after it.
    Restart();
    Visible = !wasVisible;
  }
  // A delta of zero would make the division below fail.
  if (!Visible || Time::DeltaTime() <= 0) return;
  // The time scale cancels out: at half speed, a real frame of 20 ms has a delta of 0.01, and 0.5
  // / 0.01 gives 50.
  Accumulated += Time::TimeScale() / Time::DeltaTime();
  ++Frames;
  TimeLeft -= Time::DeltaTime();
  if (TimeLeft > 0) return;
  UpdateText();
  TimeLeft = UpdateInterval;
}

void FrameRateMeter::Restart() {
  Visible = true;
  Accumulated = 0;
  Frames = 0;
  TimeLeft = UpdateInterval;
}

void FrameRateMeter::UpdateText() {
  // Frames is at least 1, because Update counts the frame before it calls this method.
  const float average = Accumulated / static_cast<float>(Frames);
  Text = FormatNumber(average, "F" + std::to_string(std::clamp(Decimals, 0, 10))) + " FPS";
  TextColor = average >= 30 ? Color::Green : average > 10 ? Color::Red : Color::Yellow;
  Accumulated = 0;
  Frames = 0;
}

void FrameRateMeter::OnGUI() {
  if (!Visible) return;
  if (!style) {
    style = *Gui::LabelStyle;
    style->TextColor = Color::White;
    style->Alignment = TextAnchor::MiddleCenter;
  }
  ScopeExit restore([before = *Gui::Color] { Gui::Color = before; });
  Gui::Color = UseColor ? TextColor : Color::White;
  // The window returns the place that it was dragged to, which must be kept for the next call.
  WindowRect = Gui::Window(0, WindowRect, [this](int) { DrawWindow(); }, "");
}

void FrameRateMeter::DrawWindow() {
  Gui::Label({0, 0, WindowRect.Width, WindowRect.Height}, Text, *style);
  if (Draggable) Gui::DragWindow({0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())});
}

namespace {

/// Moves the meter to a free place: right of the menu's tabs, and of the scores in a battle.
class FrameRatePlace : public Behaviour {
 public:
  static constexpr float Left = 0.665f;  // share of the screen's width
  FIELDS(Behaviour)

  void Update() override {
    // The stored width starts at 0, so the first update places the meter too.
    if (std::exchange(screenWidth, Screen::Width()) == Screen::Width()) return;
    Rect& place = GetComponent<FrameRateMeter>()->WindowRect;
    place = {Left * static_cast<float>(screenWidth), 0, place.Width, place.Height};
  }

 private:
  int screenWidth = 0;  // changes move the meter again; in between, the player can drag it
};

/// Shows a meter in all scenes if the player's options ask for it.
class FrameRateOptionSystem : public EntityLookup {
 public:
  struct OptionsNode : Node {
    Has<GraphicsFlags> Flags;
  };

  FrameRateOptionSystem() {
    OnLate<&FrameRateOptionSystem::Follow>();  // late, because the options are loaded by then
    On<&FrameRateOptionSystem::FollowChange>();
  }

  void Follow(ComponentAddedEvent&, OptionsNode& options) { ShowMeter(options.Flags->ShowFrameRate); }
  void FollowChange(OptionComponentChangedEvent<GraphicsFlags>&, OptionsNode& options) {
    ShowMeter(options.Flags->ShowFrameRate);
  }

 private:
  void ShowMeter(bool isWanted) {
    if (!meter && isWanted) {
      meter = GameObject::Create("FrameRate", [](GameObject& object) {
        object.AddComponent<FrameRateMeter>();
        object.AddComponent<FrameRatePlace>();
      });
      Object::DontDestroyOnLoad(meter);
    }
    if (!meter) return;
    // Drops the sums from before the meter was switched off, and shows it even if the key had
    // hidden it.
    if (isWanted && !meter->ActiveSelf()) meter->GetComponent<FrameRateMeter>()->Restart();
    meter->SetActive(isWanted);
  }

  Ref<GameObject> meter;
};
INSTALL("SettingsInstaller.Install", 500, FrameRateOptionSystem);

struct FrameTimeHistory {
  using Smoother = FrameTimeSmoother;

  FrameTimeHistory() { Samples.fill(Smoother::MinDelta); }

  void Add(float seconds) {
    std::shift_right(Samples.begin(), Samples.end(), 1);
    Samples.front() = seconds;
  }
  float TrimmedMean() const {
    auto sorted = Samples;
    std::ranges::sort(sorted);
    // Of 30 sorted samples, 5 at each end are left out and the middle 20 are added up, so the
    // length of a single hitch does not matter.
    const float sum = std::accumulate(sorted.begin() + Smoother::TrimCount, sorted.end() - Smoother::TrimCount, 0.0f);
    return sum / (Smoother::SampleCount - 2 * Smoother::TrimCount);
  }

  std::array<float, Smoother::SampleCount> Samples;  // newest first
  float Smoothed = 0;
  int LastFrame = 0;
};

PerRun<FrameTimeHistory> history;

}  // namespace

float FrameTimeSmoother::SmoothedDeltaTime() {
  float& smoothed = history->Smoothed;
  if (Time::FrameCount() == history->LastFrame) return smoothed;
  const float delta = Time::DeltaTime();
  if (smoothed == 0) return smoothed = delta;
  if (delta > MinDelta) {
    history->Add(delta);
    // Moves a tenth of the way to the trimmed mean: from 0.020, a mean of 0.030 leads to 0.021.
    smoothed = (1 - Weight) * smoothed + Weight * history->TrimmedMean();
  } else {
    smoothed = delta;
  }
  history->LastFrame = Time::FrameCount();
  return smoothed;
}

}  // namespace game
