/*
 * Dampens the jump that a camera would make after a long frame. An entity with SmoothedTransform
 * gets a SmoothingState, which holds the pose left by the previous pass. On each transform update,
 * Smooth blends from that pose towards the target's new one, writes the result into the same
 * transform and keeps it as the next starting pose. The system itself remembers the angle of the
 * frame's first pass, so that later passes can be matched to it.
 */
#include "battle/camera/frame_smoothing.h"

#include "battle/camera/camera_pose.h"
#include "battle/vehicle/safe_physics.h"
#include "framework/system.h"

namespace game {

namespace {

/// After a long frame, spreads the movement of the camera over several frames.
class FrameSmoothingSystem : public EntityLookup {
 public:
  struct TargetNode : Node {
    Has<SmoothedTransform> Smoothed;
  };
  struct SmoothedNode : TargetNode {
    Has<SmoothingState> State;
  };

  FrameSmoothingSystem() {
    On<&FrameSmoothingSystem::Attach>();
    On<&FrameSmoothingSystem::Detach>();
    On<&FrameSmoothingSystem::Smooth>();
  }

  void Attach(ComponentAddedEvent&, TargetNode& node) {
    node.Entity->AddComponentOf<SmoothingState>([&](auto& state) { state.StartFrom(*node.Smoothed->Target); });
  }
  void Detach(ComponentRemovedEvent&, TargetNode& node) { node.Entity->RemoveComponentIfPresent<SmoothingState>(); }

  void Smooth(TransformUpdatedEvent&, SmoothedNode& node) {
    SmoothingState& state = *node.State;
    Transform& target = *node.Smoothed->Target;
    bool isEnabled = node.Smoothed->Enabled, isFirstPass = isEnabled && lastFrame < Time::FrameCount();
    state.Factor = NextFactor(state.Factor);

    Move(state, target, state.Factor, state.Factor);
    state.Angle = AngleBetween(state.LastRotation, target.Rotation());
    float turn = 1;  // a later pass in the same frame turns about as far as the first pass
    if (isEnabled && !isFirstPass && lastAngle > 0.1f && state.Angle > 0.1f) {
      // With a factor of 0.5, a turn of 4 degrees and a first pass of 2, this gives (2 + 1) / 2 =
      // 1.5, so the rotation factor becomes 0.75. The 0.1 degree limits above keep the divisor
      // away from zero.
      turn = std::fabs(((1 - state.Factor) * state.Angle + state.Factor * lastAngle) / lastAngle);
    }
    state.RotationFactor = Mathf::Clamp(turn * state.Factor, Least, 1.2f);
    Move(state, target, Mathf::Clamp(state.Factor, Least, 1.2f), state.RotationFactor);

    state.Angle = AngleBetween(state.LastRotation, target.Rotation());
    if (isFirstPass) {
      lastFrame = Time::FrameCount();
      lastAngle = state.Angle;
    }
    state.StartFrom(target);
  }

 private:
  static constexpr float Least = 0.4f;

  static float NextFactor(float last) {
    float usual = Time::SmoothDeltaTime();
    float factor = Mathf::Clamp(usual / Time::DeltaTime(), Least, 1);
    if (last > factor) return factor;  // the factor decreases at once, but increases slowly
    // The gain shrinks as the factor nears 1. From 0.5 with a usual frame of 0.016 s, it is (1 -
    // 0.707) * 0.016 * 1.2, so the factor becomes about 0.506.
    return Mathf::Clamp((1 - std::sqrt(last)) * usual * 1.1999999f + last, Least, 1);
  }

  static void Move(const SmoothingState& state, Transform& target, float way, float turn) {
    Vector3 position = Vector3::SlerpUnclamped(state.LastPosition, target.Position(), way);
    Quaternion rotation = Quaternion::SlerpUnclamped(state.LastRotation, target.Rotation(), turn);
    // A result that is not finite is dropped, and the target keeps the pose it had.
    if (PhysicsUtil::IsFiniteVector(position) && PhysicsUtil::IsFiniteQuaternion(rotation)) {
      target.SetPose(position, rotation);
    }
  }

  static float AngleBetween(const Quaternion& a, const Quaternion& b) {
    // A quaternion and its negative are the same rotation, hence the absolute value. The upper
    // limit keeps rounding errors out of the domain where acos fails.
    float dot = std::min(std::fabs(Quaternion::Dot(a, b)), 1.0f);
    // Turns below about 0.16 degrees count as none.
    return dot > 0.999999f ? 0 : 2 * std::acos(dot) * Mathf::Rad2Deg;
  }

  int lastFrame = 0;
  float lastAngle = 0;  // degrees turned in the first pass of `lastFrame`
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, FrameSmoothingSystem);

}  // namespace game
