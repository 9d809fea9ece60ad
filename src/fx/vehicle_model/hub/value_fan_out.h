#pragma once

#include "framework/component.h"
#include "fx/vehicle_model/materials/hue_cycle.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/curves.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Hears of every new value.
struct IValueListener {
  virtual ~IValueListener() = default;
  virtual void OnValue(float value) = 0;
};

/// One value from -1 to 1 that several looks of a model follow.
class ValueFanOut : public Behaviour {
 public:
  Ref<Renderer> FadeRenderer;  // its shared paint and tracks fade with the value
  FIELDS(Behaviour, FadeRenderer)

  std::vector<Ref<IValueListener>> Listeners;
  float Value = 0;

  void SetValue(float value);  // changes below 0.0001 do not count
  void ResetValue() { Spread(0); }

 private:
  void Spread(float value);
};

/// Particles with a colour of a gradient.
class GradientParticleColour : public Behaviour {
 public:
  platform::Gradient Gradient;
  FIELDS(Behaviour, Gradient)
  Ref<ParticleSystem> Particles;

  void Awake() override { Particles = GetComponent<ParticleSystem>(); }
  void SetColourByValue(float value);
};

/// Shows one effect for values above zero, and another one below.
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

/// On a model: how its input value becomes the one that is shown.
class CurveHolder : public Behaviour, public IComponent {
 public:
  AnimationCurve Curve;
  FIELDS(Behaviour, Curve)
  float Evaluate(float x) const { return Curve.Evaluate(x); }
};

// How the entity of a model reaches its value fan-out and its colour cycle.

struct FanOutHolder : Behaviour, IComponent {
  Ref<ValueFanOut> FanOut;
  FIELDS(Behaviour, FanOut)
};
/// The value that the model's curve turns into the one that is shown.
struct FanOutInput : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct HueCycleHolder : Behaviour, IComponent {
  Ref<HueCycleMaterials> Cycle;
  FIELDS(Behaviour, Cycle)
};
/// A material that takes part in the cycle.
struct MaterialHolder : Behaviour, IComponent {
  Ref<platform::Material> Material;
  FIELDS(Behaviour, Material)
};

}  // namespace game
