#pragma once

#include "audio/players/sound_player.h"
#include "framework/component.h"
#include "framework/entities/state_machine.h"
#include "framework/event.h"
#include "fx/vehicle_model/materials/curve_material.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/curves.h"
#include "platform/graphics/renderer.h"

namespace game {

/// The state of a vehicle's StagedMaterialEffect.
struct MaterialEffectStateComponent : StateMachineComponent {};

struct MaterialOffState : PlainComponent {};
struct MaterialOnState : PlainComponent {};
struct MaterialFadingInState : PlainComponent {};
struct MaterialFadingOutState : PlainComponent {};

/// On a vehicle: adding it fades the effect in, removing it fades the effect out.
struct MaterialEffectOn : PlainComponent, SharedMarker {};
/// On vehicles whose effect has no second value.
struct PlainMaterialEffect : PlainComponent, SharedMarker {};
struct MaterialEffectReady : PlainComponent {};

// To the entity of the effect, when it enters each state.
struct MaterialOffEvent : EcsEvent {};
struct MaterialOnEvent : EcsEvent {};
struct MaterialFadingInEvent : EcsEvent {};
struct MaterialFadingOutEvent : EcsEvent {};

/// Changes the look of a model with a transition, keeps it, and changes it back later.
class StagedMaterialEffect : public CurveMaterialBase, public IComponent {
 public:
  enum : int { Off, On, FadingIn, FadingOut };

  Ref<Shader> TransitionShader, OnShader;
  AnimationCurve FadeInCurve, FadeOutCurve;
  Ref<SoundPlayer> FadeInSound, FadeOutSound;
  FIELDS(CurveMaterialBase, TransitionShader, OnShader, FadeInCurve, FadeOutCurve, FadeInSound, FadeOutSound)

  std::shared_ptr<IEntity> Target;
  float Timer = 0;  // seconds
  int State = Off;

  void Setup(IEntity& target, bool clearsSecondValue, const std::vector<Ref<Renderer>>& renderers);
  void StartFadeIn() { SetState(FadingIn); }
  void StartFadeOut() { SetState(FadingOut); }
  void SetOff() { SetState(Off); }
  void SetState(int state);  // an unknown state is only stored
  void Update() override;
};

}  // namespace game
