#include "fx/tracks/vehicle_tracks.h"

#include "fx/tracks/track_dust.h"
#include "fx/tracks/track_mark_mesh.h"
#include "fx/tracks/track_marks.h"
#include "fx/tracks/track_visuals.h"
#include "fx/vehicle_model/vehicle_shapes.h"
#include "platform/graphics/shader.h"

namespace game {

namespace {

// metres
constexpr float TrackWidth = 0.6f;
constexpr float WheelRadius = 0.4f, RollerRadius = 0.12f, RollerHeight = 0.95f;
constexpr std::array WheelPlaces{0.375f, 0.1875f, 0.0f, -0.1875f, -0.375f};  // in lengths of the hull

const std::string MarkShader =
    Shader::Define({.Name = "TrackMark",
                    .Queue = 2450,
                    .Properties = {{"_Color", PropertyKind::Color, Color(0.15f, 0.13f, 0.1f, 0.5f)},
                                   {"_MainTex", PropertyKind::Texture}}});

Ref<Transform> AddPart(GameObject& hull, const std::string& name, const Vector3& place) {
  Ref<Transform> part = hull.Child(name)->GetTransform();
  part->SetLocalPosition(place);
  return part;
}

TrackWheelsData AddWheels(GameObject& hull, const std::string& side, float x, float length) {
  TrackWheelsData wheels;
  for (float place : WheelPlaces) {
    const float z = place * length;
    wheels.WheelBones.push_back(AddPart(hull, "Wheel" + side, {x, WheelRadius, z}));
    wheels.WheelPositions.push_back({x, 0, z});
  }
  for (int wheel : {1, 3}) {  // small ones carry the track above them
    wheels.Followers.push_back(AddPart(hull, "Roller" + side, {x, RollerHeight, At(WheelPlaces, wheel) * length}));
    wheels.FollowerWheels.push_back(wheel);
    wheels.FollowerRadii.push_back(RollerRadius);
  }
  wheels.SpinningWheels = wheels.WheelBones;
  wheels.SpinningRadii.assign(WheelPlaces.size(), WheelRadius);
  return wheels;
}

}  // namespace

void VehicleTracks::AddToHull(GameObject& hull, const HullKind& kind) {
  const float x = kind.TrackPlace();
  const TrackBoneNames& names = *hull.AddComponent<TrackBoneNames>();
  for (float z : {WheelPlaces.front() * kind.Length, 0.0f, WheelPlaces.back() * kind.Length}) {
    AddPart(hull, names.Bone + names.Left, {-x, WheelRadius, z});
    AddPart(hull, names.Bone + names.Right, {x, WheelRadius, z});
  }
  Ref<TrackMarkSettings> marks = hull.AddComponent<TrackMarkSettings>();
  marks->Material = New<Material>(Shader::Find(MarkShader));
  marks->MarkWidth = TrackWidth;
  marks->SideRayOffset = TrackWidth / 2;

  Ref<TrackVisualSettings> tracks = hull.AddComponent<TrackVisualSettings>();
  tracks->LeftWheels = AddWheels(hull, names.Left, -x, kind.Length);
  tracks->RightWheels = AddWheels(hull, names.Right, x, kind.Length);
  hull.AddComponent<TrackDustTimers>();
}

}  // namespace game
