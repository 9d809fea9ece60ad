#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/movement/movement_packet.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To the server: how the vehicle moves.
struct MovementSendEvent : EcsEvent, SharedMarker {
  MovementPacket Packet;
  FIELDS(EcsEvent, Packet)
};
/// From the server, for vehicles that are driven elsewhere.
struct MovementReceivedEvent : EcsEvent, SharedMarker {
  MovementPacket Packet;
  FIELDS(EcsEvent, Packet)
};
struct DriveAxes {
  float Move = 0, Turn = 0;
  RECORD(Move, Turn)
};
struct MovementPartReceivedEvent : EcsEvent, SharedMarker {
  std::optional<MovementState> State;
  std::optional<DriveAxes> Axes;
  std::optional<float> TurretAngle;  // degrees
  std::optional<float> TurretAxis;
  FIELDS(EcsEvent, State, Axes, TurretAngle, TurretAxis)
};

/// Where the vehicle appears; a new one puts it there at once.
struct SpawnMovementComponent : PlainComponent, SharedMarker {
  MovementState State;
  DriveAxes Axes;
  float TurretAngle = 0, TurretAxis = 0;
  FIELDS(PlainComponent, State, Axes, TurretAngle, TurretAxis)
};
/// The vehicle was put somewhere else: whatever follows it jumps along.
struct MovementSnappedEvent : EcsEvent {};

/// The server raises it to ask for a full packet.
struct MovementRevisionComponent : PlainComponent, SharedMarker {
  std::int32_t Revision = 0;
  FIELDS(PlainComponent, Revision)
};
/// Received states are taken as they come.
struct UnsmoothedMovementComponent : PlainComponent, SharedMarker {};

/// What a vehicle that is driven here has told the server. Times in seconds since the scene was loaded.
struct MovementSendState : PlainComponent {
  double LastStateSendTime = 0, LastTurretSendTime = 0;
  std::optional<MovementState> LastSentState;
  std::int32_t SentRevision = 0;
  MovementState StoredState;  // before the last step
  FIELDS(PlainComponent, LastStateSendTime, LastTurretSendTime, LastSentState, SentRevision, StoredState)
};

}  // namespace game
