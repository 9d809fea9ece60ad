#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

class EngineSoundBand;
class EngineSoundDriver;
class EngineSoundStrategy;

/// One recording of an engine, in a loop. How loud it is follows from the engine's speed and load.
class EngineSoundLayer : public Behaviour {
 public:
  Ref<AudioSource> Source;
  FIELDS(Behaviour, Source)

  void Init(EngineSoundBand& newBand);  // before it wakes
  using Behaviour::Start;
  void Start(float level);  // also to change the level of one that sounds
  void Stop();

  float BandGain(float rpm, float load) const;  // 0 to 1, inside the band
  virtual bool IsActive(float load) const = 0;
  virtual float CrossfadeGain(float load) const;  // over the load; the subclasses share the sound between them
  float BandPosition(float rpm) const;            // 0 to 1 from the band's lower to its upper end

  const Ref<EngineSoundBand>& Band() const { return band; }
  const Ref<EngineSoundStrategy>& Strategy() const { return strategy; }
  float ClampedLevel() const { return std::min(level, 1.0f); }

  bool Silent = false;  // it lay wholly outside its band when it was looked at last

  void Awake() override { Reset(); }

 protected:
  virtual void Reset();

 private:
  Ref<EngineSoundBand> band;
  Ref<EngineSoundStrategy> strategy;
  float centre = 0;
  float level = 1;
  float fadeFloor = 0, fadeCeiling = 1;  // a narrow crossfade for the engines of others, a wide one for one's own
};

class EngineSoundOnLoadLayer : public EngineSoundLayer {
 public:
  Ref<AudioMixerGroup> PrimaryGroup, SecondaryGroup;  // for one's own engine, and for those of others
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

/// The recordings for one range of the engine's speed, one under load and one without.
class EngineSoundBand : public Behaviour {
 public:
  float Centre = 0;  // the speed at which it is loudest
  Ref<EngineSoundLayer> LayerA, LayerB;
  FIELDS(Behaviour, Centre, LayerA, LayerB)

  /// Reaches the share `overlap` of the way to both neighbours.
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
