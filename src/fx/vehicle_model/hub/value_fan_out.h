#pragma once

#include "framework/component.h"
#include "fx/vehicle_model/materials/hue_cycle.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/curves.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Receives every new value of a ValueFanOut.
struct IValueListener {
  virtual ~IValueListener() = default;
  virtual void OnValue(float value) = 0;
};

/// A value from -1 to 1 that controls several effects of a model.
class ValueFanOut : public Behaviour {
 public:
  Ref<Renderer> FadeRenderer;  // its paint and tracks fade with the value
  FIELDS(Behaviour, FadeRenderer)

  std::vector<Ref<IValueListener>> Listeners;
  float Value = 0;

  void SetValue(float value);  // ignores changes below 0.0001
  void ResetValue() { Spread(0); }

 private:
  void Spread(float value);
};

/// Colours particles with a gradient.
class GradientParticleColour : public Behaviour {
 public:
  platform::Gradient Gradient;
  FIELDS(Behaviour, Gradient)
  Ref<ParticleSystem> Particles;

  void Awake() override { Particles = GetComponent<ParticleSystem>(); }
  void SetColourByValue(float value);
};

/// Shows one effect for positive values, and another one for negative values.
class SignedGradientEffect : public Behaviour, public IValueListener {
 public:
  Ref<GameObject> NegativePrefab, PositivePrefab;
  Ref<Transform> EffectParent;
  FIELDS(Behaviour, NegativePrefab, PositivePrefab, EffectParent)

  Ref<GradientParticleColour> NegativeEffect, PositiveEffect;

  void Start() override;
  void OnValue(float value) override;
  void ShowPositive(float value) { Show(PositiveEffect, value > 0, value); }
  void ShowNegative(float value) { Show(NegativeEffect, value < 0, value); }

 private:
  Ref<GradientParticleColour> Spawn(const Ref<GameObject>& prefab) const;
  static void Show(const Ref<GradientParticleColour>& effect, bool on, float value);
};

/// On a model: the curve that converts the input value to the visible one.
class CurveHolder : public Behaviour, public IComponent {
 public:
  AnimationCurve Curve;
  FIELDS(Behaviour, Curve)
  float Evaluate(float x) const { return Curve.Evaluate(x); }
};

// The components below connect the entity of a model with the model's ValueFanOut and its colour cycle.

struct FanOutHolder : Behaviour, IComponent {
  Ref<ValueFanOut> FanOut;
  FIELDS(Behaviour, FanOut)
};
/// The input value from the server. The model's curve converts it.
struct FanOutInput : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct HueCycleHolder : Behaviour, IComponent {
  Ref<HueCycleMaterials> Cycle;
  FIELDS(Behaviour, Cycle)
};
/// On an entity of a vehicle: a material whose colour the vehicle's HueCycleMaterials change.
struct MaterialHolder : Behaviour, IComponent {
  Ref<platform::Material> Material;
  FIELDS(Behaviour, Material)
};

}  // namespace game
