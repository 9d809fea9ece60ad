#pragma once

#include "framework/component.h"
#include "framework/entities/state_machine.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/color.h"

namespace game {

// A device whose GlobalShaderEffect spreads over the battlefield, and the vehicles that it reveals.

// On the device, from the server.
struct WorldEffectOn : PlainComponent, SharedMarker {};
struct WorldEffectEnding : PlainComponent, SharedMarker {};

struct WorldEffectReady : PlainComponent {};
struct GlobalEffectStateComponent : StateMachineComponent {};
struct WorldEffectOffState : PlainComponent {};
struct WorldEffectAppearingState : PlainComponent {};
struct WorldEffectFullState : PlainComponent {};
struct WorldEffectPulsingState : PlainComponent {};
struct WorldEffectVanishingState : PlainComponent {};

/// On a vehicle that is revealed: hull and turret are drawn over everything, in one colour.
struct RevealedMarker : PlainComponent, SharedMarker {};
struct OverridePairReady : PlainComponent {};

// On the device's model: the colour of revealed vehicles.
struct RevealColour : Behaviour, IComponent {
  platform::Color Color;
  FIELDS(Behaviour, Color)
};
struct RevealColours : Behaviour, IComponent {
  Color Own, Other;
  FIELDS(Behaviour, Own, Other)
};

}  // namespace game
