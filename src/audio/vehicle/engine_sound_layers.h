#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

class EngineSoundBand;
class EngineSoundDriver;
class EngineSoundStrategy;

/// One recording of an engine, played in a loop. Its volume depends on the engine's speed and load.
class EngineSoundLayer : public Behaviour {
 public:
  Ref<AudioSource> Source;
  FIELDS(Behaviour, Source)

  void Init(EngineSoundBand& newBand);  // must be called before `Awake`
  using Behaviour::Start;
  void Start(float level);  // also changes the level while the layer plays
  void Stop();

  float BandGain(float rpm, float load) const;  // 0 to 1, only valid inside the band
  virtual bool IsActive(float load) const = 0;
  virtual float CrossfadeGain(float load) const;  // rises with the load, but falls in EngineSoundOffLoadLayer
  float BandPosition(float rpm) const;            // 0 at the lower end of the band, 1 at the upper end

  const Ref<EngineSoundBand>& Band() const { return band; }
  const Ref<EngineSoundStrategy>& Strategy() const { return strategy; }
  float ClampedLevel() const { return std::min(level, 1.0f); }

  bool Silent = false;  // at the last update, the engine's speed was outside the band

  void Awake() override { Reset(); }

 protected:
  virtual void Reset();

 private:
  Ref<EngineSoundBand> band;
  Ref<EngineSoundStrategy> strategy;
  float centre = 0;
  float level = 1;
  float fadeFloor = 0, fadeCeiling = 1;  // the crossfade is wide for the player's own engine, and narrow for the others
};

class EngineSoundOnLoadLayer : public EngineSoundLayer {
 public:
  Ref<AudioMixerGroup> PrimaryGroup, SecondaryGroup;  // for the player's own engine, for other engines
  FIELDS(EngineSoundLayer, PrimaryGroup, SecondaryGroup)

  bool IsActive(float load) const override { return load > 0; }
  float CrossfadeGain(float load) const override { return std::sqrt(EngineSoundLayer::CrossfadeGain(load)); }

 protected:
  void Reset() override;
};

class EngineSoundOffLoadLayer : public EngineSoundLayer {
 public:
  bool IsActive(float load) const override { return load < 1; }
  float CrossfadeGain(float load) const override { return std::sqrt(1 - EngineSoundLayer::CrossfadeGain(load)); }
  FIELDS(EngineSoundLayer)
};

/// The recordings for one range of the engine's speed: one with load, one without.
class EngineSoundBand : public Behaviour {
 public:
  float Centre = 0;  // speed at which the band is loudest
  Ref<EngineSoundLayer> LayerA, LayerB;
  FIELDS(Behaviour, Centre, LayerA, LayerB)

  /// `overlap` defines how far the band extends towards its neighbours, from 0 to 1.
  void Init(EngineSoundDriver& newDriver, float lowTarget, float highTarget, float overlap);
  using Behaviour::Start;
  void Start(float level);
  void Stop();
  bool IsSilent() const { return LayerA->Silent && LayerB->Silent; }
  bool Contains(float rpm) const { return rpm >= low && rpm < high; }

  const Ref<EngineSoundDriver>& Driver() const { return driver; }
  float Low() const { return low; }
  float High() const { return high; }

 private:
  Ref<EngineSoundDriver> driver;
  float low = 0, high = 0;
};

}  // namespace game
