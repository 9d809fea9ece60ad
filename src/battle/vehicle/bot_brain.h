#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/rigidbody.h"

namespace game {

class TaskNode;

/// The path of a bot.
struct BotPathRecord {
  float NextReplanTime = 0;      // seconds since the scene was loaded
  int CornerIndex = 0;           // index of the corner that the bot drives to
  std::vector<Vector3> Corners;  // empty until the first path was found
};

/// On a vehicle with a bot that this client controls.
struct BotBrain : PlainComponent {
  Vector3 TargetPoint;         // where the bot drives to
  bool FrontClose = false;     // a wall less than half a metre ahead
  bool FrontObstacle = false;  // a vehicle less than a metre ahead
  bool FrontWall = false;      // a wall less than two metres ahead
  float LastMoveInput = 0, LastTurnInput = 0;
  FIELDS(PlainComponent, TargetPoint, FrontClose, FrontObstacle, FrontWall, LastMoveInput, LastTurnInput)

  std::shared_ptr<TaskNode> Tree;
  std::unique_ptr<BotPathRecord> Path;

  static bool IsDrivenHere(const IEntity& vehicle);  // by a bot or the player of this client
};

// Orders from the server to a bot.

struct BotDestination : PlainComponent, SharedMarker {
  bool Active = false;
  bool FollowEntity = false;
  std::optional<std::shared_ptr<IEntity>> TargetEntity;
  Vector3 Point;  // destination if FollowEntity is false
  FIELDS(PlainComponent, Active, FollowEntity, TargetEntity, Point)

  IEntity* Target() const { return TargetEntity ? TargetEntity->get() : nullptr; }
};

struct BotCombat : EcsComponent, SharedMarker {
  bool Engaged = false;
  bool LineOfFireBlocked = false;  // asks the server for another target
  float Accuracy = 0;              // 0 to 1: share of the time in which the bot tries to hit
  FIELDS(EcsComponent, Engaged, LineOfFireBlocked, Accuracy)

  bool Fire = false;      // the bot pulls the trigger
  float HoldsUntil = 0;   // time in seconds; until then the bot holds the trigger of a weapon with a charge
  bool MissRoll = false;  // the bot misses its target on purpose
  bool CanHit = false;
  Ref<Rigidbody> TargetBody;
};

/// The server's number for a bot. The client that controls the bot sends it back in a BotIdEvent.
struct BotIdComponent : PlainComponent, SharedMarker {
  int Id = 0;
  FIELDS(PlainComponent, Id)
};
struct BotIdEvent : EcsEvent, SharedMarker {
  int Id = 0;
  FIELDS(EcsEvent, Id)
};

/// Prefix of the names of players who touch another entity or are close to one.
inline constexpr std::string_view ContactSign = "▲ ";

struct HuntsPlayerMarker : PlainComponent {};  // on a bot that follows the player's own vehicle

/// On a weapon that its bot must not fire.
struct FireBlockMarker : PlainComponent, SharedMarker {};

}  // namespace game
