/*
 * Exposes the audio clock and holds the configuration, which Reset stores before it raises the
 * event, so that listeners already read the new values.
 */
#include "platform/audio/audio_settings.h"

#include "platform/core/time.h"

namespace platform {

static PerRun<AudioConfiguration> current;
static PerRun<EngineEvent<bool>> changed;

double AudioSettings::DspTime() { return Clocks().Audio; }
AudioConfiguration AudioSettings::GetConfiguration() { return current; }
EngineEvent<bool>& AudioSettings::Changed() { return changed; }

void AudioSettings::Reset(const AudioConfiguration& configuration) {
  current = configuration;
  changed->Invoke(false);
}

}  // namespace platform
