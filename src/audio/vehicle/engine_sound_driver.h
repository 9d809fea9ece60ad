#pragma once

#include "framework/framework.h"

namespace game {

class EngineSoundBand;

/// Makes an engine's sound from one number, how hard it has to work: its speed, its load, and which recordings sound.
class EngineSoundDriver : public Behaviour {
 public:
  std::vector<Ref<EngineSoundBand>> Bands;
  bool SelectByRpm = true;         // otherwise all bands always sound
  bool OutputStrategyFlag = true;  // works on the samples; otherwise on the volume of the sources
  float Overlap = 0.9f;            // how far a band reaches to its neighbours
  float LowMargin = 2, HighMargin = 100;
  // Per second, in the units of the bands' centres where they speak of the engine's speed.
  float ApproachUp = 1.5f, ApproachDown = 1.5f;
  float LoadRangeUp = 1 / 35.0f, LoadRangeDown = 1 / 35.0f;  // gap between demand and speed that is full load
  float LoadRiseRate = 0.05f, LoadFallRate = 0.05f;
  float RpmRiseRate = 10, RpmFallRate = 10;
  float WobbleAmplitude = 30, WobbleLoad = 0.2f, WobbleFrequency = 1;  // of an engine that runs steadily
  float WobbleTimeMin = 0.5f, WobbleTimeMax = 2;                       // seconds
  float FadeInTime = 2, FadeOutTime = 2;                               // seconds
  float Tone = 1;                                                      // factor on the pitch of all recordings
  FIELDS(Behaviour, Bands, SelectByRpm, OutputStrategyFlag, Overlap, LowMargin, HighMargin, ApproachUp, ApproachDown,
         LoadRangeUp, LoadRangeDown, LoadRiseRate, LoadFallRate, RpmRiseRate, RpmFallRate, WobbleAmplitude, WobbleLoad,
         WobbleFrequency, WobbleTimeMin, WobbleTimeMax, FadeInTime, FadeOutTime, Tone)

  float Target = 0;  // the demand, 0 to 1

  void Prepare(bool primaryMix);  // activates its object
  void Begin();                   // at idle, from silence
  void BeginStop();
  float SetValue(float wanted);

  float Value() const { return value; }  // follows Target
  float Rpm() const { return rpm; }
  float Load() const { return load; }  // 0.5: runs steadily
  float Volume() const { return volume; }
  bool Steady() const { return steady; }
  bool PrimaryMix() const { return primaryMix; }

  void Awake() override;
  void Update() override;

 private:
  bool TickStop(float seconds);
  void SetSteady(bool value);
  void NextValue(float seconds);
  void TickRpm(float seconds);
  void TickLoad(float seconds);
  float NextWobbleTime() const;
  void TickWobble();

  void UpdateBands();
  void ScanUp();
  void ScanDown();
  void RefreshActive();
  void RestartActive();
  void StartAll();
  void StartMatching();
  void StopActive();
  void ClampVolume();

  bool primaryMix = false;
  float minCentre = 0, maxCentre = 0;
  int bandCount = 0, lastIndex = 0;
  int firstActive = 0, lastActive = 0;
  float load = 0, rpm = 0, prevRpm = 0, targetRpm = 0;
  float volume = 0, volumeRate = 0, fadeInRate = 0;
  float value = 0;
  float stopRate = 0, stopTimeLeft = -1;
  float wobble = 0, wobbleTimeLeft = 0, wobblePhase = 0;
  bool steady = false;
};

}  // namespace game
