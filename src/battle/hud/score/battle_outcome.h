#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class EdgeShade;

// Data about the end of the battle, and about players who leave earlier.

/// On the part of the battle display that shows the result, either in an OutcomeBanner or in a FadeInNotice.
struct OutcomeHolder : Behaviour, IComponent {};

// On players, from the server.
struct OutcomeWinnerMarker : PlainComponent, SharedMarker {};
struct ParticipantOutMarker : PlainComponent, SharedMarker {};  // no longer takes part
struct SpecialCaseMarker : PlainComponent, SharedMarker {};     // can leave without a penalty
struct LateJoinerMarker : PlainComponent, SharedMarker {};      // joined after the start of the battle

/// To the player, from the server: asks whether the player wants to leave.
struct LeaveQuestionEvent : EcsEvent, SharedMarker {};

/// On the camera: darkens the edge of the picture at the end of the battle. Disabled until then.
class OutcomeCameraEffect : public Behaviour {
 public:
  float Strength = 0;  // 4 is black
  FIELDS(Behaviour, Strength)

  void OnEnable() override;
  void Update() override;
  void OnDisable() override;

 private:
  static constexpr float Seconds = 1;  // until the edge is fully darkened
  Ref<EdgeShade> edge;
  float passed = 0;
};

}  // namespace game
