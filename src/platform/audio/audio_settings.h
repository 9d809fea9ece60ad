#pragma once

#include "platform/core/engine_event.h"
#include "platform/core/per_run.h"

namespace platform {

struct AudioConfiguration {
  int NumRealVoices = 32, NumVirtualVoices = 512, SampleRate = 48000, BufferSize = 1024;
  int SpeakerMode = 2;  // stereo
};

struct AudioSettings {
  static double DspTime();  // the audio clock: runs on with a time scale of 0, stands while the listener pauses
  static AudioConfiguration GetConfiguration();
  static void Reset(const AudioConfiguration& configuration);
  static EngineEvent<bool>& Changed();  // byDevice: false after Reset
};

struct AudioListener {
  static inline PerRun<bool> Pause;  // holds the audio clock and every source
  static inline PerRun<bool> Muted;  // nothing is heard, and all goes on
};

}  // namespace platform
