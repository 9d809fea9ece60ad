#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/movement/movement_packet.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To the server: the movement of a vehicle.
struct MovementSendEvent : EcsEvent, SharedMarker {
  MovementPacket Packet;
  FIELDS(EcsEvent, Packet)
};
/// From the server: the movement of a vehicle that another client controls.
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

/// The place where the vehicle appears. A new component moves the vehicle there immediately.
struct SpawnMovementComponent : PlainComponent, SharedMarker {
  MovementState State;
  DriveAxes Axes;
  float TurretAngle = 0, TurretAxis = 0;
  FIELDS(PlainComponent, State, Axes, TurretAngle, TurretAxis)
};
/// To a vehicle that was moved to another place: everything that follows the vehicle must jump with it.
struct MovementSnappedEvent : EcsEvent {};

/// The server increases the revision to request a full packet.
struct MovementRevisionComponent : PlainComponent, SharedMarker {
  std::int32_t Revision = 0;
  FIELDS(PlainComponent, Revision)
};
/// On a vehicle whose received states are applied without interpolation.
struct UnsmoothedMovementComponent : PlainComponent, SharedMarker {};

/// The last states that were sent to the server. Times are in seconds since the scene was loaded.
struct MovementSendState : PlainComponent {
  double LastStateSendTime = 0, LastTurretSendTime = 0;
  std::optional<MovementState> LastSentState;
  std::int32_t SentRevision = 0;
  MovementState StoredState;  // state before the latest step
  FIELDS(PlainComponent, LastStateSendTime, LastTurretSendTime, LastSentState, SentRevision, StoredState)
};

}  // namespace game
