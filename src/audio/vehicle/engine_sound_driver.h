#pragma once

#include "framework/framework.h"

namespace game {

class EngineSoundBand;

/// Creates the sound of an engine from the demand for power. It calculates speed and load, and selects the recordings.
class EngineSoundDriver : public Behaviour {
 public:
  std::vector<Ref<EngineSoundBand>> Bands;
  bool SelectByRpm = true;         // if false, all bands play all the time
  bool OutputStrategyFlag = true;  // if true, changes the samples, otherwise the volume of the sources
  float Overlap = 0.9f;            // how far a band extends towards its neighbours, 0 to 1
  float LowMargin = 2, HighMargin = 100;
  // Changes per second. Speeds of the engine have the same unit as the centres of the bands.
  float ApproachUp = 1.5f, ApproachDown = 1.5f;
  float LoadRangeUp = 1 / 35.0f, LoadRangeDown = 1 / 35.0f;  // difference between demand and speed that means full load
  float LoadRiseRate = 0.05f, LoadFallRate = 0.05f;
  float RpmRiseRate = 10, RpmFallRate = 10;
  float WobbleAmplitude = 30, WobbleLoad = 0.2f, WobbleFrequency = 1;  // for an engine that runs steadily
  float WobbleTimeMin = 0.5f, WobbleTimeMax = 2;                       // seconds
  float FadeInTime = 2, FadeOutTime = 2;                               // seconds
  float Tone = 1;                                                      // factor for the pitch of all recordings
  FIELDS(Behaviour, Bands, SelectByRpm, OutputStrategyFlag, Overlap, LowMargin, HighMargin, ApproachUp, ApproachDown,
         LoadRangeUp, LoadRangeDown, LoadRiseRate, LoadFallRate, RpmRiseRate, RpmFallRate, WobbleAmplitude, WobbleLoad,
         WobbleFrequency, WobbleTimeMin, WobbleTimeMax, FadeInTime, FadeOutTime, Tone)

  float Target = 0;  // demand for power, 0 to 1

  void Prepare(bool primaryMix);  // also activates the object
  void Begin();                   // starts at idle speed with a fade-in
  void BeginStop();
  float SetValue(float wanted);

  float Value() const { return value; }  // follows `Target` with a delay
  float Rpm() const { return rpm; }
  float Load() const { return load; }  // 0.5 if the engine runs steadily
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
