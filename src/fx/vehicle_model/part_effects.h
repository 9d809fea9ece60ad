#pragma once

#include "audio/vehicle/sound_pair.h"
#include "framework/component.h"
#include "fx/vehicle_model/materials/material_fade.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/renderer.h"

namespace game {

/// How the effects of vehicle parts fade in and out.
struct FadeSettings : PlainComponent {
  bool UseLightFade = false;  // lights fade together with the material
  FIELDS(PlainComponent, UseLightFade)
};

/// Switches one flag of an animator.
class AnimatorBoolSwitch {
 public:
  using Particles = std::vector<Ref<ParticleSystem>>;

  AnimatorBoolSwitch() = default;
  AnimatorBoolSwitch(Ref<platform::Animator> animator, std::string_view parameter)
      : Animator(std::move(animator)), ParamHash(platform::Animator::StringToHash(parameter)) {}

  Ref<platform::Animator> Animator;
  int ParamHash = 0;

  void SetOn();  // the animator reacts in the same frame
  void SetOff() { Animator->SetBool(ParamHash, false); }

  /// Creates one copy without sound at the position of each child.
  static Particles AttachPrefabToEachChild(const Ref<GameObject>& prefab, const Ref<Transform>& parent);
};

/// An effect on a vehicle part that fades one of its materials, with sounds and an animation. The clips of the
/// animation call StartEffect, FadeIn and StopEffect.
class PartFadeEffect : public Behaviour, public IComponent {
 public:
  Ref<platform::Animator> Animator;
  Ref<game::LightGroup> LightGroup;
  Ref<platform::Renderer> Renderer;
  Ref<PairedPartSettings> Sounds;
  int DurationMs = 500;
  FIELDS(Behaviour, Animator, LightGroup, Renderer, Sounds, DurationMs)

  bool Initialised = false;
  AnimatorBoolSwitch Switch;
  std::unique_ptr<MaterialFade> Fade;

  virtual void Init(const FadeSettings& settings) = 0;
  virtual void StartEffect() { Sounds->PlayFirst(); }
  virtual void FadeIn() { Fade->StartFadeIn(); }
  virtual void StopEffect() = 0;
  void AnimatorOn() { Switch.SetOn(); }
  void AnimatorOff() { Switch.SetOff(); }
  void Update() override {
    if (Fade) Fade->Update();
  }

 protected:
  void InitFade(const FadeSettings& settings, const Ref<Material>& material);
};

/// The fade effect of turrets. It also changes the paint's extra colour while it is active.
class MaterialFadeEffect : public PartFadeEffect {
 public:
  Color ActiveExtraColor;
  FIELDS(PartFadeEffect, ActiveExtraColor)

  Ref<Material> FadeMaterial, PaintMaterial;
  Color SavedExtraColor;

  void Init(const FadeSettings& settings) override;
  void StartEffect() override;
  void StopEffect() override;
  void RestoreColor();
};

/// The fade effect of hulls. It also shows particles in several places.
class AttachedPrefabFadeEffect : public PartFadeEffect {
 public:
  Ref<GameObject> AttachedPrefab;
  Ref<Transform> MountRoot;  // its children mark the places of the particles
  FIELDS(PartFadeEffect, AttachedPrefab, MountRoot)

  AnimatorBoolSwitch::Particles AttachedParticles;

  void Init(const FadeSettings& settings) override;
  void FadeIn() override;
  void StopEffect() override;
};

/// On hulls: shows particles in several places for a limited time.
class AttachedBurstEffect : public Behaviour, public IComponent {
 public:
  Ref<GameObject> AttachedPrefab;
  Ref<Transform> MountRoot;
  float BurstSeconds = 2;
  Ref<PairedPartSettings> Sounds;
  bool SwapExtraColor = false;  // changes the extra colour of the paint
  Color ActiveExtraColor;
  Ref<platform::Renderer> Renderer;
  FIELDS(Behaviour, AttachedPrefab, MountRoot, BurstSeconds, Sounds, SwapExtraColor, ActiveExtraColor, Renderer)

  AnimatorBoolSwitch::Particles AttachedParticles;
  AnimatorBoolSwitch Switch;
  Color SavedExtraColor;
  Ref<Material> PaintMaterial;

  void Start() override { SetUp(); }
  void StartEffect();
  void StopEffect();
  void AnimatorOn() {
    SetUp();  // a vehicle can be created while its effect is on
    Switch.SetOn();
  }
  void AnimatorOff() { Switch.SetOff(); }

 private:
  void SetUp();
  Routine Burst();
};

// On a vehicle while the effect is on.
struct HullEffectOn : PlainComponent, SharedMarker {};
struct TurretEffectOn : PlainComponent, SharedMarker {};
struct BurstEffectOn : PlainComponent, SharedMarker {};

/// On vehicles and parts whose effects are disabled permanently.
struct EffectSkipMarker : PlainComponent, SharedMarker {};

// Completed steps of setting up the effects of a part.
struct PartEffectsReady : PlainComponent {};
struct PartFadeReady : PlainComponent {};
struct AttachedFadeReady : PlainComponent {};

/// On a model: objects that are moved below it when it is created.
struct ReparentList : Behaviour, IComponent {
  std::vector<Ref<Transform>> Transforms;
  FIELDS(Behaviour, Transforms)
};

}  // namespace game
