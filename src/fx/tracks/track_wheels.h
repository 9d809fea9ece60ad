#pragma once

#include "framework/component.h"
#include "fx/tracks/spinning_wheels.h"
#include "platform/physics/physics.h"

namespace game {

/// The wheels of one side, configured in the prefab. Positions are in the local space of the vehicle's model.
struct TrackWheelsData {
  std::vector<Ref<Transform>> WheelBones;      // bones of the road wheels, along the track
  std::vector<Vector3> WheelPositions;         // position of each wheel on level ground
  std::vector<Ref<Transform>> Followers;       // parts that move with a wheel
  std::vector<float> FollowerRadii;            // metres; if empty, followers do not rotate
  std::vector<int> FollowerWheels;             // index of the wheel that each follower follows; negative for none
  std::vector<Ref<Transform>> SpinningWheels;  // wheels that only rotate
  std::vector<float> SpinningRadii;
  RECORD(WheelBones, WheelPositions, Followers, FollowerRadii, FollowerWheels, SpinningWheels, SpinningRadii)
};

/// A road wheel. It moves up and down with the ground.
struct TrackWheel {
  TrackWheel(const Vector3& position, const Ref<Transform>& bone, const Vector3& boneOffset)
      : Position(position), Bone(bone), BoneOffset(boneOffset), TargetHeight(position.Y), Current(position) {}

  Vector3 Position;  // on level ground
  Ref<Transform> Bone;
  Vector3 BoneOffset;  // from the position to the bone
  float TargetHeight;
  Vector3 Current;

  void ApplyBone(const Ref<Transform>& root, const Vector3& position) const;
};
struct TrackWheelPair {
  TrackWheel *First, *Second;
  float RestLength;  // distance on level ground, in metres
};

/// Moves the visible wheels of one side over the ground. `root` is the vehicle's model.
class TrackWheels {
 public:
  TrackWheels() = default;
  TrackWheels(TrackWheels&&) = default;  // moving is safe, copying is not: pairs and followers refer to the wheels
  TrackWheels& operator=(TrackWheels&&) = default;

  std::vector<TrackWheel> Wheels;
  std::vector<WheelFollower> Followers;
  std::vector<SpinningWheel> SpinningWheels;
  std::vector<TrackWheelPair> Pairs;  // neighbouring wheels
  float RayLift = 0, Droop = 0;       // metres that wheels can move up and down
  float Distance = 0;                 // half of the metres that the track has moved

  void Update(const Ref<Transform>& root, float speed, float maxStretch);
  void UpdateWithoutPairs(const Ref<Transform>& root, float speed, float maxStretch);
  void SetDistance(float distance);
  static float TiltFactor(const Transform& root);  // 1 if upright, 0 if on its side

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
