#pragma once

#include "platform/core/engine_event.h"
#include "platform/core/per_run.h"

namespace platform {

struct AudioConfiguration {
  int NumRealVoices = 32, NumVirtualVoices = 512, SampleRate = 48000, BufferSize = 1024;
  int SpeakerMode = 2;  // 2 means stereo
};

struct AudioSettings {
  static double DspTime();  // the audio clock: ignores the time scale, and stops while AudioListener::Pause is set
  static AudioConfiguration GetConfiguration();
  static void Reset(const AudioConfiguration& configuration);
  static EngineEvent<bool>& Changed();  // argument: true if the device has changed, false after Reset
};

struct AudioListener {
  static inline PerRun<bool> Pause;  // stops the audio clock and every source
  static inline PerRun<bool> Muted;  // silences the game; sources continue
};

}  // namespace platform
