#pragma once

#include "framework/component.h"
#include "platform/audio/sound_filter.h"

namespace game {

/// All values of a reverb filter.
struct ReverbPreset {
  float DryLevel = 0, Room = 0, RoomHF = 0, RoomLF = 0, DecayTime = 1, DecayHFRatio = 0.5f, ReflectionsLevel = -10000,
        ReflectionsDelay = 0, ReverbLevel = 0, ReverbDelay = 0.04f, HfReference = 5000, LfReference = 250,
        Diffusion = 100, Density = 100;
  RECORD(DryLevel, Room, RoomHF, RoomLF, DecayTime, DecayHFRatio, ReflectionsLevel, ReflectionsDelay, ReverbLevel,
         ReverbDelay, HfReference, LfReference, Diffusion, Density)
};

/// Blends a reverb filter from one preset to another and back, while the component is enabled.
class ReverbBlend : public Behaviour, public IComponent {
 public:
  Ref<AudioReverbFilter> Filter;
  ReverbPreset PresetA, PresetB;                // for a blend of 0 and of 1
  float Threshold = 0.3f;                       // share of the vehicle's health below which the reverb is audible
  float FadeInTime = 0.5f, FadeOutTime = 0.5f;  // seconds
  AnimationCurve CurveIn, CurveOut;
  FIELDS(Behaviour, Filter, PresetA, PresetB, Threshold, FadeInTime, FadeOutTime, CurveIn, CurveOut)

  void BlendIn() { BlendWith(1 / FadeInTime, CurveIn); }
  void BlendOut() { BlendWith(-1 / FadeOutTime, CurveOut); }
  void BlendWith(float changePerSecond, const AnimationCurve& curve);
  void Reset();
  float Blend() const { return blend; }  // 0 to 1

  void OnEnable() override { Filter->SetEnabled(true); }
  void OnDisable() override;
  void Update() override;

 private:
  void Apply();

  float blend = 0, rate = 0;  // `rate` is the change per second
  AnimationCurve activeCurve;
};

}  // namespace game
