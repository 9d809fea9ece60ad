#pragma once

#include "framework/component.h"
#include "fx/tracks/spinning_wheels.h"
#include "platform/physics/physics.h"

namespace game {

/// The wheels of one side, as the prefab has them. Places are in the space of the vehicle's model.
struct TrackWheelsData {
  std::vector<Ref<Transform>> WheelBones;      // of road wheels, along the track
  std::vector<Vector3> WheelPositions;         // where each stands on level ground
  std::vector<Ref<Transform>> Followers;       // parts that move with a wheel
  std::vector<float> FollowerRadii;            // metres; without any they do not spin
  std::vector<int> FollowerWheels;             // the wheel of each, below 0 none
  std::vector<Ref<Transform>> SpinningWheels;  // only spin
  std::vector<float> SpinningRadii;
  RECORD(WheelBones, WheelPositions, Followers, FollowerRadii, FollowerWheels, SpinningWheels, SpinningRadii)
};

/// A road wheel. Its height follows the ground.
struct TrackWheel {
  TrackWheel(const Vector3& position, const Ref<Transform>& bone, const Vector3& boneOffset)
      : Position(position), Bone(bone), BoneOffset(boneOffset), TargetHeight(position.Y), Current(position) {}

  Vector3 Position;  // at rest
  Ref<Transform> Bone;
  Vector3 BoneOffset;  // from the position to the bone
  float TargetHeight;
  Vector3 Current;

  void ApplyBone(const Ref<Transform>& root, const Vector3& position) const;
};
struct TrackWheelPair {
  TrackWheel *First, *Second;
  float RestLength;  // metres between them on level ground
};

/// Moves the wheels of one side over the ground, for the looks only. The root is the vehicle's model.
class TrackWheels {
 public:
  TrackWheels() = default;
  TrackWheels(TrackWheels&&) = default;  // pairs and followers point to the wheels
  TrackWheels& operator=(TrackWheels&&) = default;

  std::vector<TrackWheel> Wheels;
  std::vector<WheelFollower> Followers;
  std::vector<SpinningWheel> SpinningWheels;
  std::vector<TrackWheelPair> Pairs;  // neighbours
  float RayLift = 0, Droop = 0;       // metres: how far wheels can rise, and hang down
  float Distance = 0;                 // metres that the track has run

  void Update(const Ref<Transform>& root, float speed, float maxStretch);
  void UpdateWithoutPairs(const Ref<Transform>& root, float speed, float maxStretch);
  void SetDistance(float distance);
  static float TiltFactor(const Transform& root);  // 1 upright, 0 on the side

 private:
  void CastWheelRays(const Transform& root);
  void LiftOverBumps(const Transform& root);
  void LimitStretch(float maxStretch);
  void MoveBones(const Ref<Transform>& root, float step);
};

struct TrackWheelsComponent : PlainComponent {
  TrackWheels Left, Right;
};

}  // namespace game
