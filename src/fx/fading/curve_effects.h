#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"
#include "platform/core/curves.h"
#include "platform/graphics/light.h"
#include "platform/graphics/material.h"

namespace game {

/// Plays a curve at each activation, and applies the current value to a property.
class CurveEffect : public Behaviour {
 public:
  AnimationCurve Curve = AnimationCurve::EaseInOut(0, 0, 1, 1);  // over the whole duration
  float Duration = 1;                                            // seconds
  bool Loop = false;
  FIELDS(Behaviour, Curve, Duration, Loop)
  bool Playing = false;
  float StartTime = 0;

  void OnEnable() override;
  void Update() override;

 protected:
  virtual void Apply(float value) = 0;
};

class AudioVolumeCurve : public CurveEffect {
 public:
  FIELDS(CurveEffect)
  Ref<AudioSource> Source;
  float BaseVolume = 0;

  void Awake() override;

 private:
  void Apply(float value) override { Source->SetVolume(value * BaseVolume); }
};

/// Changes the size of its object and of its projector. The object is invisible until the curve starts.
class ScaleCurve : public CurveEffect {
 public:
  float Scale = 1;
  FIELDS(CurveEffect, Scale)
  Ref<Transform> Target;
  Ref<platform::Projector> Projector;
  Vector3 BaseScale;

  void Awake() override;
  void OnEnable() override;

 private:
  void Apply(float value) override;
};

/// Shader properties that curves can change. The shaders use the same names.
enum class ShaderFloat { Cutoff, Strength, Progress, Distortion };
NAMES(ShaderFloat, Cutoff, Strength, Progress, Distortion)

/// Changes a number in its object's material. Uses a copy of the material, unless `UseSharedMaterial` is true.
class MaterialFloatCurve : public CurveEffect {
 public:
  ShaderFloat Property = ShaderFloat::Strength;
  float Scale = 1;
  bool UseSharedMaterial = false;
  FIELDS(CurveEffect, Property, Scale, UseSharedMaterial)
  Ref<platform::Material> Material;
  float InitialValue = 0;
  bool Ready = false;  // whether the material has the property

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void TakeMaterial();
  void Apply(float value) override;
  int propertyId = 0;
};

class LightIntensityCurve : public CurveEffect {
 public:
  float IntensityMultiplier = 1;
  FIELDS(CurveEffect, IntensityMultiplier)
  Ref<platform::Light> Light;

  void Awake() override;

 protected:
  void Apply(float value) override { Light->Intensity = value * IntensityMultiplier; }
};
class ShadowedLightIntensityCurve : public LightIntensityCurve {
 public:
  bool CastShadows = false;
  FIELDS(LightIntensityCurve, CastShadows)

 private:
  void Apply(float value) override;
};

}  // namespace game
