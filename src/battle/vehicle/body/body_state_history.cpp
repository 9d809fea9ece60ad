/*
 * Remembers the last valid position, rotation and velocities of a body and its transform, and
 * writes them back when a value turns invalid. A system runs Check after each fixed step. Check
 * repairs before it captures, since the other order would overwrite the good values with the
 * invalid ones.
 */
#include "battle/vehicle/body/body_state_history.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/safe_physics.h"
#include "framework/system.h"

namespace game {

REGISTER(BodyStateHistory);

// Takes no snapshot. A repair before the first Capture would therefore write the initial values of
// the fields, such as the identity rotation.
void BodyStateHistory::Init(const Ref<Rigidbody>& body, const Ref<Transform>& transform, EntityId owner) {
  Body = body;
  BodyTransform = transform;
  OwnerId = owner;
}

void BodyStateHistory::Capture() {
  if (Body) {
    LastPosition = Body->Position();
    LastRotation = Body->Rotation();
    LastVelocity = Body->Velocity();
    LastAngularVelocity = Body->AngularVelocity();
  }
  if (BodyTransform) {
    LastTransformPosition = BodyTransform->Position();
    LastTransformRotation = BodyTransform->Rotation();
  }
}

bool BodyStateHistory::Repair() {
  bool hasRepaired = false;
  // Each value is judged on its own, so an invalid velocity is replaced without moving the body
  // back to its last position.
  auto mend = [&](bool isValid, auto&& write) {
    if (isValid) return;
    write();
    hasRepaired = true;
  };
  if (Body) {
    mend(PhysicsUtil::IsValidVectorLogged(Body->Position()), [&] { Body->SetPosition(LastPosition); });
    mend(PhysicsUtil::IsValidQuaternionLogged(Body->Rotation()), [&] { Body->SetRotation(LastRotation); });
    mend(PhysicsUtil::IsValidVectorLogged(Body->Velocity()), [&] { Body->SetVelocity(LastVelocity); });
    mend(PhysicsUtil::IsValidVectorLogged(Body->AngularVelocity()),
         [&] { Body->SetAngularVelocity(LastAngularVelocity); });
  }
  if (BodyTransform) {
    mend(PhysicsUtil::IsValidVectorLogged(BodyTransform->Position()),
         [&] { BodyTransform->SetPosition(LastTransformPosition); });
    mend(PhysicsUtil::IsValidQuaternionLogged(BodyTransform->Rotation()),
         [&] { BodyTransform->SetRotation(LastTransformRotation); });
  }
  return hasRepaired;
}

bool BodyStateHistory::Check() {
  bool hasRepaired = Repair();
  // The limit applies to the log alone. LogCount runs from 0 to 99 in the messages, and later
  // repairs are still made, but silently.
  if (hasRepaired && LogCount < 100) {
    Log::LoggerOf<PhysicsUtil>().Format(LogLevel::Error,
                                        "Restored the last valid state of {0} in frame {1}, owner {2}, repair {3}",
                                        TransformPath(BodyTransform), Time::FrameCount(), OwnerId, LogCount);
    ++LogCount;
  }
  Capture();
  return hasRepaired;
}

// The result is true for a null object as well as after a repair, and false for an object without
// a history.
bool BodyStateHistory::CheckObject(const Ref<GameObject>& object) {
  if (!object) return true;
  Ref<BodyStateHistory> history = object->GetComponent<BodyStateHistory>();
  return history && history->Check();
}

// Climbs to the topmost parent and joins the names on the way back: Gun below Hull gives
// "/Hull/Gun". A null transform gives "/".
std::string BodyStateHistory::TransformPath(const Ref<Transform>& transform) {
  if (!transform) return "/";
  Ref<Transform> parent = transform->Parent();
  return (parent ? TransformPath(parent) : "") + "/" + transform->Name();
}

namespace {

/// Checks every body after each step of the physics.
class BodyStateCheckSystem : public EntityLookup {
 public:
  struct BodyNode : Node {
    Has<BodyObjectComponent> Object;
  };
  BodyStateCheckSystem() { On<&BodyStateCheckSystem::OnCheck>(); }
  void OnCheck(AfterFixedStepEvent&, BodyNode& body) { BodyStateHistory::CheckObject(body.Object->GameObject); }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, BodyStateCheckSystem);

}  // namespace game
