/*
 * Applies the gain of a layer to its source, either per sample in the audio callback or as one
 * volume per frame. Disabling the filter strategy pauses the source at once, while the volume
 * strategy stays enabled and leaves the pause to a delayed helper. Both report through Silent that
 * the speed has left the band, which lets the driver stop it. Init must run first, since the other
 * methods use the references it stores.
 */
#include "audio/vehicle/engine_sound_output.h"

#include "audio/vehicle/engine_sound_driver.h"
#include "audio/vehicle/engine_sound_layers.h"
#include "platform/core/time.h"

namespace game {

REGISTER(EngineSoundFilterStrategy);
REGISTER(EngineSoundVolumeStrategy);
REGISTER(DelayedSourcePause);

void EngineSoundStrategy::Init(EngineSoundDriver& newDriver, EngineSoundLayer& newLayer, EngineSoundBand& newBand) {
  if (auto pause = GetComponent<DelayedSourcePause>()) DestroyImmediate(pause);
  driver = newDriver;
  layer = newLayer;
  band = newBand;
}
void EngineSoundStrategy::Awake() {
  // The flag is still false here, so this first Pause reaches neither the source nor the delayed
  // pause.
  Pause();
  started = true;
}
void EngineSoundStrategy::OnEnable() { layer->Source->Play(); }
void EngineSoundStrategy::OnDisable() {
  if (started && layer && layer->Source) layer->Source->Pause();
}

void EngineSoundStrategy::FollowSpeed() { layer->Source->Pitch = driver->Tone * driver->Rpm() / band->Centre; }

void EngineSoundFilterStrategy::SyncPrevious() {
  prevRpm = driver->Rpm();
  prevLoad = driver->Load();
}
void EngineSoundFilterStrategy::Play() {
  // After a pause, the previous speed and load are old, and the first buffer would glide from them
  // to the present values.
  if (!layer->Source->IsPlaying()) SyncPrevious();
  EngineSoundStrategy::Play();
}

void EngineSoundFilterStrategy::ProcessBuffer(std::span<float> samples) {
  const EngineSoundBand& range = *band;
  const EngineSoundLayer& recording = *layer;
  const float rpmChange = driver->Rpm() - prevRpm, loadChange = driver->Load() - prevLoad;
  bool silent = true;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    float share = static_cast<float>(i) / static_cast<float>(samples.size());
    // Spreads the change since the last buffer over the samples: from 1000 to 1010, sample 512 of
    // 1024 uses 1005.
    float rpm = prevRpm + rpmChange * share, load = prevLoad + loadChange * share;
    if (!range.Contains(rpm)) {
      samples[i] = 0;
      continue;
    }
    // Only the speed counts for silence, so a layer that is muted by the load alone keeps its band
    // active.
    silent = false;
    samples[i] = recording.IsActive(load) ? samples[i] * recording.ClampedLevel() * recording.BandGain(rpm, load) : 0;
  }
  layer->Silent = silent;
  SyncPrevious();
  FollowSpeed();
}

void DelayedSourcePause::Update() {
  timeLeft -= Time::DeltaTime();
  if (timeLeft > 0) return;
  Source->Pause();
  SetEnabled(false);
}

void EngineSoundVolumeStrategy::Init(EngineSoundDriver& newDriver, EngineSoundLayer& newLayer,
                                     EngineSoundBand& newBand) {
  // The base class destroys an old DelayedSourcePause, so it must run before the new one is added.
  EngineSoundStrategy::Init(newDriver, newLayer, newBand);
  pauser = GetGameObject()->AddComponent<DelayedSourcePause>();
  pauser->Source = newLayer.Source;
}
void EngineSoundVolumeStrategy::Play() {
  RefreshVolume();
  pauser->SetEnabled(false);
  if (!layer->Source->IsPlaying()) layer->Source->Play();
}
void EngineSoundVolumeStrategy::Pause() {
  if (started) pauser->SetEnabled(true);
}
void EngineSoundVolumeStrategy::RefreshVolume() {
  float rpm = driver->Rpm(), load = driver->Load(), volume = 0;
  if (!band->Contains(rpm)) {
    layer->Silent = true;
  } else if (layer->IsActive(load)) {
    volume = layer->BandGain(rpm, load) * layer->ClampedLevel();
  }
  layer->Source->SetVolume(volume);
  FollowSpeed();
}

}  // namespace game
