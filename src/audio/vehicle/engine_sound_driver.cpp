/*
 * Simulates an engine from the demand in Target and decides which recordings sound. Update is a
 * chain: the value follows Target, value and wobble give a wanted speed, rpm follows that at a
 * limited rate, the remaining gap gives the load, and the bands are started or stopped for the new
 * rpm. Bands are sorted by Centre, and firstActive to lastActive marks those in use. Begin relies
 * on the centres and ranges that Awake sets.
 */
#include "audio/vehicle/engine_sound_driver.h"

#include "audio/vehicle/engine_sound_layers.h"
#include "platform/core/mathf.h"
#include "platform/core/random.h"
#include "platform/core/time.h"

namespace game {

REGISTER(EngineSoundDriver);

void EngineSoundDriver::Awake() {
  bandCount = static_cast<int>(Bands.size());
  if (bandCount == 0) {
    SetEnabled(false);
    throw InvalidOperationError("the engine sound " + Name() + " has no recordings");
  }
  SafeSort(Bands, [](const auto& a, const auto& b) { return a->Centre < b->Centre; });
  lastIndex = bandCount - 1;
  minCentre = Bands.front()->Centre;
  maxCentre = Bands.back()->Centre;
  for (int i = 0; i <= lastIndex; ++i) {
    // Init multiplies this distance by Overlap, so the division keeps the outer margins exact.
    // With a centre of 1000, an amplitude of 30, a LowMargin of 2 and an Overlap of 0.9, the
    // target is 964.4 and the band starts at 968.
    float below = i == 0 ? minCentre - (WobbleAmplitude + LowMargin) / Overlap : Bands[i - 1]->Centre;
    float above = i == lastIndex ? maxCentre + (WobbleAmplitude + HighMargin) / Overlap : Bands[i + 1]->Centre;
    Bands[i]->Init(*this, below, above, Overlap);
  }
}

void EngineSoundDriver::Prepare(bool isOwn) {
  SetValue(Target);
  volumeRate = 0;
  primaryMix = isOwn;
  fadeInRate = 1 / FadeInTime;
  GetGameObject()->SetActive(true);
}

void EngineSoundDriver::Begin() {
  volume = 0;
  // Cleared before SetValue, which does not let the value pass Target. If an old Target equalled
  // the old value, the value would stay there instead of going to 0.
  Target = 0;
  volumeRate = fadeInRate;
  load = 0.5f;
  SetValue(0);
  rpm = prevRpm = minCentre;
  stopRate = 0;
  stopTimeLeft = -1;
  SelectByRpm ? StartMatching() : StartAll();
  SetEnabled(true);
}
void EngineSoundDriver::BeginStop() {
  volumeRate = volume != 0 ? -volume / FadeOutTime : -1;
  stopRate = value != 0 ? -value / FadeOutTime : -1;
  stopTimeLeft = FadeOutTime;
}

void EngineSoundDriver::Update() {
  float seconds = Time::DeltaTime();
  if (TickStop(seconds)) return;
  volume = Mathf::Clamp01(volume + volumeRate * seconds);
  SetSteady(std::abs(Target - value) < 0.001f);
  NextValue(seconds);
  TickRpm(seconds);
  TickLoad(seconds);
  UpdateBands();
}

bool EngineSoundDriver::TickStop(float seconds) {
  if (stopTimeLeft <= 0) return false;
  stopTimeLeft -= seconds;
  if (stopTimeLeft > 0) return false;
  StopActive();
  SetEnabled(false);
  return true;
}

void EngineSoundDriver::SetSteady(bool isSteady) {
  if (isSteady && !steady) {
    wobblePhase = 0;
    wobbleTimeLeft = NextWobbleTime();
  }
  steady = isSteady;
}

void EngineSoundDriver::NextValue(float seconds) {
  if (stopTimeLeft > 0) {
    SetValue(value + stopRate * seconds);
  } else if (steady) {
    SetValue(Target);
    wobblePhase += seconds;
    wobbleTimeLeft -= seconds;
  } else {
    float gap = Target - value;
    SetValue(value + gap * (gap > 0 ? ApproachUp : ApproachDown) * seconds);
  }
}

float EngineSoundDriver::SetValue(float wanted) {
  // Keeps a step from overshooting: from 0.2 with a Target of 0.5, a wanted 0.6 becomes 0.5.
  value = Target > value ? std::min(wanted, Target) : std::max(wanted, Target);
  TickWobble();
  targetRpm = minCentre + (maxCentre - minCentre) * Mathf::Clamp01(value) + wobble * WobbleAmplitude;
  return targetRpm;
}

/// Varies the speed of a steady engine with a sine that changes its sign from time to time.
void EngineSoundDriver::TickWobble() {
  if (!steady) {
    wobble = 0;
  } else if (wobbleTimeLeft > 0) {
    wobble = std::sin(wobblePhase * WobbleFrequency);
  } else {
    // The new swing has the opposite sign, and asin gives the phase at which the sine has this
    // value, so the next frames continue from it. TickRpm limits how fast rpm follows the jump.
    wobble = wobble >= 0 ? Random::Range(-1.0f, -0.5f) : Random::Range(0.5f, 1.0f);
    wobblePhase = std::asin(wobble) / WobbleFrequency;
    wobbleTimeLeft = NextWobbleTime();
  }
}
float EngineSoundDriver::NextWobbleTime() const { return Random::Range(WobbleTimeMin, WobbleTimeMax); }

void EngineSoundDriver::TickRpm(float seconds) {
  prevRpm = rpm;
  rpm = targetRpm > rpm ? std::min(rpm + RpmRiseRate * seconds, targetRpm)
                        : std::max(rpm - RpmFallRate * seconds, targetRpm);
  rpm = Mathf::Clamp(rpm, minCentre, maxCentre);
}

void EngineSoundDriver::TickLoad(float seconds) {
  float wanted = wobble * WobbleLoad + 0.5f;
  if (!steady) {
    float gap = Target - value, range = gap >= 0 ? LoadRangeUp : LoadRangeDown;
    // With a range of 1/35, a gap of 0.01 gives an effort of 0.35 and a wanted load of 0.675. A
    // gap beyond the range gives 1 or 0.
    float effort = std::abs(gap) > range ? (gap >= 0 ? 1 : -1) : gap / range;
    wanted = Mathf::Clamp01((effort + 1) * 0.5f);
  }
  load =
      wanted > load ? std::min(load + LoadRiseRate * seconds, wanted) : std::max(load - LoadFallRate * seconds, wanted);
  load = Mathf::Clamp01(load);
}

void EngineSoundDriver::UpdateBands() {
  if (!SelectByRpm) {
    if (volumeRate != 0) RestartActive();
  } else if (rpm > prevRpm) {
    ScanUp();
  } else if (rpm < prevRpm) {
    ScanDown();
  } else {
    RefreshActive();
  }
  // Must follow the update of the bands. With SelectByRpm off, they get a new level only while
  // volumeRate is not 0, so clearing it earlier would lose the last step of a fade.
  ClampVolume();
}

// A band below rpm is dropped only once it reports silence, because its last buffer may still hold
// sound. The first band that begins above rpm ends the scan, which needs the sorted order. With
// ranges from 968 to 1900, 1100 to 2900 and 2100 upwards, a speed of 1950 drops the silent first
// band, plays the second and ends at the third.
void EngineSoundDriver::ScanUp() {
  for (int i = firstActive; i < bandCount; ++i) {
    EngineSoundBand& band = *Bands[i];
    if (band.High() <= rpm && band.IsSilent()) {
      band.Stop();
      ++firstActive;
    } else if (rpm < band.Low()) {
      return band.Stop();
    } else {
      band.Start(volume);
      lastActive = i;
    }
  }
}
void EngineSoundDriver::ScanDown() {
  for (int i = lastActive; i >= 0; --i) {
    EngineSoundBand& band = *Bands[i];
    if (rpm < band.Low() && band.IsSilent()) {
      band.Stop();
      --lastActive;
    } else if (rpm >= band.High()) {
      return band.Stop();
    } else {
      band.Start(volume);
      firstActive = i;
    }
  }
}
void EngineSoundDriver::RefreshActive() {
  int first = -1, last = -1;
  for (int i = firstActive; i <= lastActive; ++i) {
    if (Bands[i]->IsSilent()) {
      Bands[i]->Stop();
      continue;
    }
    Bands[i]->Start(volume);
    if (first < 0) first = i;
    last = i;
  }
  // If all bands were silent, the old range stays, because the next scan would use -1 as an index.
  if (first < 0) return;
  firstActive = first;
  lastActive = last;
}
void EngineSoundDriver::RestartActive() {
  for (int i = firstActive; i <= lastActive; ++i) Bands[i]->Start(volume);
}

void EngineSoundDriver::StartAll() {
  firstActive = 0;
  lastActive = lastIndex;
  RestartActive();
}
void EngineSoundDriver::StartMatching() {
  bool isFirst = true;
  for (int i = 0; i <= lastIndex; ++i) {
    if (!Bands[i]->Contains(rpm)) {
      Bands[i]->Stop();
      continue;
    }
    Bands[i]->Start(volume);
    if (isFirst) firstActive = i;
    isFirst = false;
    lastActive = i;
  }
}
void EngineSoundDriver::StopActive() {
  for (int i = firstActive; i <= lastActive; ++i) Bands[i]->Stop();
}

void EngineSoundDriver::ClampVolume() {
  if ((volume >= 1 && volumeRate > 0) || (volume <= 0 && volumeRate < 0)) volumeRate = 0;
}

}  // namespace game
