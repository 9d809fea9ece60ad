#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class EdgeShade;

// The end of the battle, and leaving before it.

/// On the display: the banner and the notice stand on this object, one of them tells how the battle ended.
struct OutcomeHolder : Behaviour, IComponent {};

// On players, from the server.
struct OutcomeWinnerMarker : PlainComponent, SharedMarker {};
struct ParticipantOutMarker : PlainComponent, SharedMarker {};  // does not play any longer
struct SpecialCaseMarker : PlainComponent, SharedMarker {};     // may leave without a loss
struct LateJoinerMarker : PlainComponent, SharedMarker {};      // came when the battle ran already

/// To the player: the server asks him whether he wants to leave.
struct LeaveQuestionEvent : EcsEvent, SharedMarker {};

/// On the camera, disabled until the battle is over: the edge of the picture gets dark.
class OutcomeCameraEffect : public Behaviour {
 public:
  float Strength = 0;  // 4 is black
  FIELDS(Behaviour, Strength)

  void OnEnable() override;
  void Update() override;
  void OnDisable() override;

 private:
  static constexpr float Seconds = 1;  // until it is that dark
  Ref<EdgeShade> edge;
  float passed = 0;
};

}  // namespace game
