/*
 * Lowers the volume of sources step by step while the component is enabled, in frames or in
 * physics steps.
 */
#include "audio/mixing/volume_fades.h"

#include "platform/core/time.h"

namespace game {

REGISTER(VolumeFadeOut);
REGISTER(QuickVolumeFadeOut);
REGISTER(TimedVolumeFade);

void VolumeFadeOut::SetDuration(float seconds) {
  Duration = seconds;
  // The rate assumes full volume: 1.5 seconds give about 0.67 per second, so a source at 0.5 is
  // silent after 0.75 seconds.
  rate = 1 / seconds;
}
void VolumeFadeOut::Update() { Source->SetVolume(Source->Volume() - rate * Time::DeltaTime()); }

void QuickVolumeFadeOut::Update() { Source->SetVolume(Source->Volume() - Rate * Time::DeltaTime()); }

void TimedVolumeFade::Awake() {
  source = GetComponent<AudioSource>();
  source->SetVolume(StartVolume);
  // From 0.8 over 2 seconds, the rate is -0.4 per second.
  rate = -StartVolume / Duration;
}
void TimedVolumeFade::FixedUpdate() {
  source->SetVolume(source->Volume() + rate * Time::FixedDeltaTime());
  if (!source->IsPlaying()) SetEnabled(false);
}

}  // namespace game
