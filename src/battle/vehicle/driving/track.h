#pragma once

#include "framework/component.h"
#include "platform/physics/physics.h"

namespace game {

struct ChassisComponent;
struct ChassisConfigComponent;

/// A spring between the hull and the ground. Measures the distance to the ground, and pushes the hull up.
class SuspensionRay {
 public:
  SuspensionRay(const Ref<Rigidbody>& body, const Vector3& localOrigin, const Vector3& localDirection,
                std::shared_ptr<ChassisConfigComponent> config, std::shared_ptr<ChassisComponent> chassis,
                float damping);

  void UpdateWorldPose();
  void CastAndApplyForce(float seconds, float interval);  // calls the next three functions
  void CastThrottled(float interval);                     // reuses the last hit for up to `interval` seconds
  void PushHull(float seconds);
  void MeasureVelocities();
  void ResetCastTimer() { NextCastTime = 0; }
  void Settle();  // call it after a jump to another place, so that the damper does not react to the jump

  bool HadContact = false, HasContact = false;  // in the previous step, in this step
  RaycastHit Hit;                               // without contact: the end of the ray
  int LayerMask = 0;
  Vector3 GroundPointVelocity;  // velocity of the ground at the hit point
  Vector3 BodyPointVelocity;    // velocity of the hull at the hit point
  float Compression = 0;        // metres
  Vector3 LocalOrigin, LocalDirection;
  std::shared_ptr<ChassisConfigComponent> Config;
  std::shared_ptr<ChassisComponent> Chassis;
  Vector3 WorldOrigin, WorldDirection;
  float PreviousCompression = 0;
  float Damping = 0;       // N·s/m
  float NextCastTime = 0;  // until this time the last hit is reused
  RaycastHit CachedHit;
  bool CachedHitResult = false;
  Ref<Rigidbody> Body;

 private:
  bool HasMovedFromGround() const;  // since the last cast; only movement along the ray counts
  void Cast();
  bool Carries(const Rigidbody& below) const;
  void EndInTheAir();

  Vector3 castOrigin;
};

/// A row of suspension rays along one side of the hull.
class Track {
 public:
  std::vector<SuspensionRay> Rays;  // front to back
  float Speed = 0;                  // speed of the visible track
  int Side = 0;                     // -1 left, 1 right
  int ContactCount = 0;
  Vector3 GroundVelocity, BodyVelocity;  // averages of the rays with contact

  void Setup(const Ref<Rigidbody>& body, int count, const Vector3& origin, float length,
             std::shared_ptr<ChassisConfigComponent> config, std::shared_ptr<ChassisComponent> chassis, int side,
             float damping);
  void SetRayMask(int mask);
  void SetRayBodies(const Ref<Rigidbody>& body);
  bool CastSuspensionRays(float seconds, float interval);  // returns whether all rays have contact
  float ApproachSpeed(float target, float step);
};

struct TracksComponent : PlainComponent {
  Track Left, Right;

  int ContactCount() const { return Left.ContactCount + Right.ContactCount; }
};

}  // namespace game
