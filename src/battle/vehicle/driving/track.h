#pragma once

#include "framework/component.h"
#include "platform/physics/physics.h"

namespace game {

struct ChassisComponent;
struct ChassisConfigComponent;

/// One spring between hull and ground: it measures how far the ground is below its origin and pushes the hull up.
class SuspensionRay {
 public:
  SuspensionRay(const Ref<Rigidbody>& body, const Vector3& localOrigin, const Vector3& localDirection,
                std::shared_ptr<ChassisConfigComponent> config, std::shared_ptr<ChassisComponent> chassis,
                float damping);

  void UpdateWorldPose();
  void CastAndApplyForce(float seconds, float interval);  // all of the steps below
  void CastThrottled(float interval);                     // keeps the last hit until its time is over
  void PushHull(float seconds);
  void MeasureVelocities();
  void ResetCastTimer() { NextCastTime = 0; }
  void Settle();  // after a jump to another place, so that the damper does not take it for a blow

  bool HadContact = false, HasContact = false;  // in the step before, in this step
  RaycastHit Hit;                               // without contact: the ray's end
  int LayerMask = 0;
  Vector3 GroundPointVelocity;  // of what was hit, at the hit point
  Vector3 BodyPointVelocity;    // of the hull there
  float Compression = 0;        // metres
  Vector3 LocalOrigin, LocalDirection;
  std::shared_ptr<ChassisConfigComponent> Config;
  std::shared_ptr<ChassisComponent> Chassis;
  Vector3 WorldOrigin, WorldDirection;
  float PreviousCompression = 0;
  float Damping = 0;       // N·s/m
  float NextCastTime = 0;  // until then the last hit is good enough
  RaycastHit CachedHit;
  bool CachedHitResult = false;
  Ref<Rigidbody> Body;

 private:
  bool HasMovedFromGround() const;  // since the last cast
  void Cast();
  bool Carries(const Rigidbody& below) const;
  void EndInTheAir();

  Vector3 castOrigin;
};

/// A row of suspension rays along one side of the hull.
class Track {
 public:
  std::vector<SuspensionRay> Rays;  // front to back
  float Speed = 0;                  // as seen on the model
  int Side = 0;                     // -1 left, 1 right
  int ContactCount = 0;
  Vector3 GroundVelocity, BodyVelocity;  // means over the rays in contact

  void Setup(const Ref<Rigidbody>& body, int count, const Vector3& origin, float length,
             std::shared_ptr<ChassisConfigComponent> config, std::shared_ptr<ChassisComponent> chassis, int side,
             float damping);
  void SetRayMask(int mask);
  void SetRayBodies(const Ref<Rigidbody>& body);
  bool CastSuspensionRays(float seconds, float interval);  // whether all of them touch
  float ApproachSpeed(float target, float step);
};

struct TracksComponent : PlainComponent {
  Track Left, Right;

  int ContactCount() const { return Left.ContactCount + Right.ContactCount; }
};

}  // namespace game
