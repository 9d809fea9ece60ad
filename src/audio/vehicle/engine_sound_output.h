#pragma once

#include "framework/framework.h"
#include "platform/audio/sound_filter.h"

namespace platform {
class AudioSource;
}

namespace game {

class EngineSoundBand;
class EngineSoundDriver;
class EngineSoundLayer;

/// Applies the gain of a layer to its source. The source plays while the component is enabled.
class EngineSoundStrategy : public Behaviour {
 public:
  virtual void Init(EngineSoundDriver& newDriver, EngineSoundLayer& newLayer, EngineSoundBand& newBand);
  virtual void Play() { SetEnabled(true); }
  virtual void Pause() { SetEnabled(false); }
  FIELDS(Behaviour)

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  void FollowSpeed();  // adapts the pitch of the recording to the engine's speed

  bool started = false;
  Ref<EngineSoundDriver> driver;
  Ref<EngineSoundLayer> layer;
  Ref<EngineSoundBand> band;
};

/// Changes the samples, so that the gain changes smoothly.
class EngineSoundFilterStrategy : public EngineSoundStrategy, public SoundFilter {
 public:
  void Play() override;
  void Start() override { SyncPrevious(); }
  void OnAudioFilterRead(std::span<float> samples, int channels) override { ProcessBuffer(samples); }
  FIELDS(EngineSoundStrategy)

 private:
  void SyncPrevious();
  void ProcessBuffer(std::span<float> samples);

  float prevRpm = 0, prevLoad = 0;  // speed and load at the end of the last buffer
};

/// Pauses a source two seconds after the component was enabled.
class DelayedSourcePause : public Behaviour {
 public:
  static constexpr float Delay = 2;  // seconds
  Ref<AudioSource> Source;
  FIELDS(Behaviour, Source)

  void Awake() override { SetEnabled(false); }
  void OnEnable() override { timeLeft = Delay; }
  void Update() override;

 private:
  float timeLeft = 0;
};

/// Sets the volume of the source once per frame.
class EngineSoundVolumeStrategy : public EngineSoundStrategy {
 public:
  void Init(EngineSoundDriver& newDriver, EngineSoundLayer& newLayer, EngineSoundBand& newBand) override;
  void Play() override;
  void Pause() override;
  void Update() override { RefreshVolume(); }
  FIELDS(EngineSoundStrategy)

 private:
  void RefreshVolume();

  Ref<DelayedSourcePause> pauser;
};

}  // namespace game
