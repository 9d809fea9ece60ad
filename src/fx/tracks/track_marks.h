#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/graphics/camera.h"

namespace game {

/// On the prefab of a visible hull: what the names of its track bones contain.
class TrackBoneNames : public Behaviour, public IComponent {
 public:
  std::string Bone = "TrackBone", Left = "Left", Right = "Right";
  FIELDS(Behaviour, Bone, Left, Right)
};

struct BonePose {
  Vector3 Position, Right;  // in the world
};

/// What one track has done since its mark grew last.
struct TrackMarkSide {
  using Poses = std::array<BonePose, 3>;  // front, middle, back

  float SideSign = 1;                 // -1 left, 1 right
  std::vector<Ref<Transform>> Bones;  // the front one first
  Poses PreviousPoses, CurrentPoses, ScratchPoses;
  bool FirstSample = true;                          // the next update starts where the bones are then
  float Leftover = 0;                               // metres towards the next probe
  bool WasGrounded = false;                         // the last probe found the ground
  bool Connected = false;                           // the next segment goes on from the last one
  Vector3 LastPosition, LastNormal, LastDirection;  // where the mark ends

  void SampleBones(Poses& poses) const;
  void Cut() { FirstSample = true, WasGrounded = Connected = false; }
};

struct TrackMarkState : PlainComponent {
  std::array<TrackMarkSide, 2> Sides;
  float Spacing = 0;  // metres between two probes
  Ref<platform::Camera> Camera;
};

/// The marks of a vehicle end here; it begins new ones.
struct TrackMarkResetEvent : EcsEvent {};

}  // namespace game
