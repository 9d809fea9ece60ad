/*
 * Builds the track parts of a hull from the measures of its kind: track bones, wheels and rollers
 * as children, and the settings components that refer to them. The TrackBoneNames component is
 * added first, because its names are used for the children of both sides.
 */
#include "fx/tracks/vehicle_tracks.h"

#include "fx/tracks/track_dust.h"
#include "fx/tracks/track_mark_mesh.h"
#include "fx/tracks/track_marks.h"
#include "fx/tracks/track_visuals.h"
#include "fx/vehicle_model/vehicle_shapes.h"
#include "platform/graphics/shader.h"

namespace game {

namespace {

// Lengths in metres:
constexpr float TrackWidth = 0.6f;
constexpr float BoneHeight = 0.4f, BonePlace = 0.375f;  // BonePlace is a share of the hull's length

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

TrackWheelsData AddWheels(GameObject& hull, const std::string& name, const HullKind& kind, float side) {
  constexpr float distanceScale = 0.5f;  // wheels get half of the distance, so half of their radius
  TrackWheelsData wheels;
  for (const Vector3& axle : kind.Axles(side)) {
    wheels.WheelBones.push_back(AddPart(hull, "Wheel" + name, axle));
    // The height is 0 because ground rays are compared with this position, while the bone sits at
    // the axle.
    wheels.WheelPositions.push_back({axle.X, 0, axle.Z});
  }
  for (const Vector3& axle : kind.RollerAxles(side)) {
    wheels.Followers.push_back(AddPart(hull, "Roller" + name, axle));
    wheels.FollowerRadii.push_back(HullKind::RollerRadius * distanceScale);
  }
  // Entry i belongs to roller i, so this list must keep the order of the roller axles above.
  std::ranges::copy(kind.RollerWheels(), std::back_inserter(wheels.FollowerWheels));
  // The same bones are in both lists: one use changes their position, the other their rotation.
  wheels.SpinningWheels = wheels.WheelBones;
  wheels.SpinningRadii.assign(wheels.WheelBones.size(), HullKind::WheelRadius * distanceScale);
  return wheels;
}

}  // namespace

void VehicleTracks::AddToHull(GameObject& hull, const HullKind& kind) {
  const float x = kind.TrackPlace();
  const TrackBoneNames& names = *hull.AddComponent<TrackBoneNames>();
  // Three bones on each side. A hull 8 metres long gets them at z = 3, 0 and -3.
  for (float z : {BonePlace * kind.Length, 0.0f, -BonePlace * kind.Length}) {
    AddPart(hull, names.Bone + names.Left, {-x, BoneHeight, z});
    AddPart(hull, names.Bone + names.Right, {x, BoneHeight, z});
  }
  Ref<TrackMarkSettings> marks = hull.AddComponent<TrackMarkSettings>();
  marks->Material = New<Material>(Shader::Find(MarkShader));
  marks->MarkWidth = TrackWidth;
  marks->SideRayOffset = TrackWidth / 2;

  Ref<TrackVisualSettings> tracks = hull.AddComponent<TrackVisualSettings>();
  // Side -1 goes with the bones at -x, and 1 with those at x.
  tracks->LeftWheels = AddWheels(hull, names.Left, kind, -1);
  tracks->RightWheels = AddWheels(hull, names.Right, kind, 1);
  tracks->WheelDroop = 0.06f;  // keeps the wheels inside the track
  tracks->ScrollScale = 2;
  hull.AddComponent<TrackDustTimers>();
}

}  // namespace game
