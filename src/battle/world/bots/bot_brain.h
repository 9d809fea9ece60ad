#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/rigidbody.h"

namespace game {

class TaskNode;

/// The way that a bot drives.
struct BotPathRecord {
  float NextReplanTime = 0;      // seconds since the scene was loaded
  int CornerIndex = 0;           // of the corner that it drives to
  std::vector<Vector3> Corners;  // none until the first way was found
};

/// A vehicle that this machine drives by itself.
struct BotBrain : PlainComponent {
  Vector3 TargetPoint;         // to drive to
  bool FrontClose = false;     // a wall less than half a metre ahead
  bool FrontObstacle = false;  // a vehicle less than a metre ahead
  bool FrontWall = false;      // a wall less than two metres ahead
  float LastMoveInput = 0, LastTurnInput = 0;
  FIELDS(PlainComponent, TargetPoint, FrontClose, FrontObstacle, FrontWall, LastMoveInput, LastTurnInput)

  std::shared_ptr<TaskNode> Tree;
  std::unique_ptr<BotPathRecord> Path;

  static bool IsDrivenHere(const IEntity& vehicle);  // by this machine or its player
};

// What the server wants of a bot.

struct BotDestination : PlainComponent, SharedMarker {
  bool Active = false;
  bool FollowEntity = false;
  std::optional<std::shared_ptr<IEntity>> TargetEntity;
  Vector3 Point;  // to drive to when it follows nobody
  FIELDS(PlainComponent, Active, FollowEntity, TargetEntity, Point)

  IEntity* Target() const { return TargetEntity ? TargetEntity->get() : nullptr; }
};

struct BotCombat : EcsComponent, SharedMarker {
  bool Engaged = false;
  bool LineOfFireBlocked = false;  // tells the server to name another target
  float Accuracy = 0;              // 0 to 1: how often it tries to hit
  FIELDS(EcsComponent, Engaged, LineOfFireBlocked, Accuracy)

  bool Fire = false;      // pulls the trigger
  float HoldsUntil = 0;   // that of a weapon that goes on firing; seconds
  bool MissRoll = false;  // it is about to shoot past its target
  bool CanHit = false;
  Ref<Rigidbody> TargetBody;
};

/// The number under which the server leads a bot. It hears it back from the machine that drives the bot.
struct BotIdComponent : PlainComponent, SharedMarker {
  int Id = 0;
  FIELDS(PlainComponent, Id)
};
struct BotIdEvent : EcsEvent, SharedMarker {
  int Id = 0;
  FIELDS(EcsEvent, Id)
};

/// Begins the names of players who have somebody near them.
inline constexpr std::string_view ContactSign = "▲ ";

struct HuntsPlayerMarker : PlainComponent {};  // its destination is the vehicle of the person at this machine

/// On a weapon: its bot holds fire.
struct FireBlockMarker : PlainComponent, SharedMarker {};

}  // namespace game
