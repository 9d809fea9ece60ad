#pragma once

#include "framework/extras/state_machine.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The state of a vehicle's staged effect.
struct MaterialEffectStateComponent : StateMachineComponent {};

struct MaterialOffState : PlainComponent {};
struct MaterialOnState : PlainComponent {};
struct MaterialFadingInState : PlainComponent {};
struct MaterialFadingOutState : PlainComponent {};

/// On a vehicle in that other look; the effect fades in with it, and out when it goes.
struct MaterialEffectOn : PlainComponent, SharedMarker {};
/// On vehicles whose effect has no second value.
struct PlainMaterialEffect : PlainComponent, SharedMarker {};
struct MaterialEffectReady : PlainComponent {};

}  // namespace game
