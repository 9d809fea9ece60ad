#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/graphics/camera.h"

namespace game {

/// On the prefab of a visible hull: parts of the names of its track bones.
class TrackBoneNames : public Behaviour, public IComponent {
 public:
  std::string Bone = "TrackBone", Left = "Left", Right = "Right";
  FIELDS(Behaviour, Bone, Left, Right)
};

struct BonePose {
  Vector3 Position, Right;  // in world space
};

/// The state of one track since its mark was last extended.
struct TrackMarkSide {
  using Poses = std::array<BonePose, 3>;  // front, middle, back

  float SideSign = 1;                 // -1 left, 1 right
  std::vector<Ref<Transform>> Bones;  // from front to back
  Poses PreviousPoses, CurrentPoses, ScratchPoses;
  bool FirstSample = true;                          // the next update takes the current pose of the bones as its start
  float Leftover = 0;                               // metres since the last probe
  bool WasGrounded = false;                         // whether the last probe has found ground
  bool Connected = false;                           // whether the next segment continues the last one
  Vector3 LastPosition, LastNormal, LastDirection;  // the end of the mark

  void SampleBones(Poses& poses) const;
  void Cut() { FirstSample = true, WasGrounded = Connected = false; }
};

struct TrackMarkState : PlainComponent {
  std::array<TrackMarkSide, 2> Sides;
  float Spacing = 0;  // metres between two probes
  Ref<platform::Camera> Camera;
};

/// To a vehicle: ends its marks and starts new ones.
struct TrackMarkResetEvent : EcsEvent {};

}  // namespace game
