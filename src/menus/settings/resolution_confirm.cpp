/*
 * Shows the game in a window of moderate size until the player confirms, then applies the stored
 * resolution. `Start` chooses and applies the window size, and `Apply` ends the trial through
 * `Finish`. Both act at once, but while the scene flag forbids display changes they also leave a
 * step in `State`, which `Update` repeats when the flag allows it.
 */
#include "menus/settings/resolution_confirm.h"

#include "model/options/game_settings.h"
#include "platform/machine/preferences.h"
#include "services/scene/scene_flag.h"

namespace game {
namespace {

bool MayChangeDisplay() { return SceneFlag::Instance()->Value; }

// `sizes` must not be empty, because the sum is divided by its size.
int Average(const std::vector<Resolution>& sizes, int Resolution::* side) {
  double sum = 0;
  for (const Resolution& size : sizes) sum += size.*side;
  return Mathf::RoundToInt(static_cast<float>(sum / static_cast<double>(sizes.size())));
}

}  // namespace

void ResolutionConfirm::Start() {
  if (std::exchange(isStarted, true)) return;  // the settings call Start before the first frame does
  const GameSettings& settings = GameSettings::Existing();
  const std::vector<Resolution>& offered = settings.AvailableResolutions;
  const auto sideOf = [&](int Resolution::* side) {  // scaled, so that the window looks equally large on all screens
    return Mathf::RoundToInt(static_cast<float>(Average(offered, side)) * Screen::Scale());
  };
  // With 1280x720 and 1920x1080 on offer the average is 1600x900, and a scale of 1.5 asks for the
  // size nearest to 2400x1350.
  ProbeResolution = settings.NearestResolution(sideOf(&Resolution::Width), sideOf(&Resolution::Height));
  // Takes the player's own resolution if its width and height add up to less, so the trial window
  // does not exceed it by that measure.
  if (settings.Resolution.Width + settings.Resolution.Height < ProbeResolution.Width + ProbeResolution.Height) {
    ProbeResolution = settings.Resolution;
  }
  ApplyProbeResolution();
  State = MayChangeDisplay() ? Pending::Nothing : Pending::Probe;
}

void ResolutionConfirm::Update() {
  if (State == Pending::Nothing || !MayChangeDisplay()) return;
  // The step is cleared before it runs, so it is not repeated each frame, and `Finish` can still
  // set a new one.
  if (std::exchange(State, Pending::Nothing) == Pending::Probe) {
    ApplyProbeResolution();
  } else {
    Finish();
  }
}

void ResolutionConfirm::Finish() {
  ApplyStoredResolution();
  if (MayChangeDisplay()) {
    // The component removes itself only when the display could change; until then it must live on
    // so that `Update` can finish the work.
    Destroy(Ref<ResolutionConfirm>(this));
  } else {
    State = Pending::Finish;
  }
}

void ResolutionConfirm::Apply() {
  const Ref<ResolutionConfirm> confirm = Object::FindObjectOfType<ResolutionConfirm>(true);
  // Nothing is found once the component has destroyed itself, so a later call leaves the
  // preferences alone.
  if (!confirm) return;
  confirm->Finish();
  PlayerPrefs::SetInt(SettingsKeys::ResolutionConfirmedKey, 1);
  PlayerPrefs::DeleteKey(SettingsKeys::PendingWindowedKey);
}

void ResolutionConfirm::ApplyStoredResolution() { GameSettings::Existing().ApplyResolution(); }

void ResolutionConfirm::StorePendingWindowed() { GameSettings::Existing().StorePendingWindowed(); }

}  // namespace game
