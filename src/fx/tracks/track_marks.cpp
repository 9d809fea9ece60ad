/*
 * Follows the tracks of vehicles over the ground and turns their way into segments of a
 * TrackMarkMesh. When a vehicle appears, its track bones are looked up, its mesh is created, and a
 * delayed event clears what was laid while it settled. In each late frame that is not skipped, a
 * short-lived TrackMarkLayer per side walks from the previous to the current bone poses, probes
 * the ground and appends segments; the mesh is then rebuilt at most once. What must last between
 * frames is kept in TrackMarkSide, and Cut makes the next update start afresh. The alpha of the
 * marks follows the fade of the vehicle.
 */
#include "fx/tracks/track_marks.h"

#include <algorithm>

#include "battle/camera/camera_component.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/graphics_quality.h"
#include "fx/tracks/track_mark_mesh.h"
#include "fx/vehicle_model/materials/material_alpha.h"
#include "model/vehicle/model_parts.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(TrackBoneNames);

// Takes the first, middle and last bone: with 7 bones, those at 0, 3 and 6. Needs at least one
// bone; with a single one, all three poses are the same.
void TrackMarkSide::SampleBones(Poses& poses) const {
  const int count = static_cast<int>(Bones.size());
  int pose = 0;
  for (int index : {0, count / 2, count - 1}) {
    const Transform& bone = *At(Bones, index);
    poses[pose++] = {bone.Position(), bone.Right()};
  }
}

namespace {

using Poses = TrackMarkSide::Poses;

/// Sorts track bones from front to back, relative to the hull.
struct TrackBoneComparer {
  const Transform& Hull;
  bool operator()(const Ref<Transform>& a, const Ref<Transform>& b) const {
    return Hull.InverseTransformPoint(a->Position()).Z > Hull.InverseTransformPoint(b->Position()).Z;
  }
};

// Searches the whole tree below `parent`, but does not test `parent` itself. The search also goes
// on below a bone that matches.
void FindBonesByName(const Transform& parent, const std::string& fragment, std::vector<Ref<Transform>>& found) {
  for (const Ref<Transform>& child : parent.Children()) {
    if (child->Name().find(fragment) != std::string::npos) found.push_back(child);
    FindBonesByName(*child, fragment, found);
  }
}

void FindTrackBones(const Transform& hull, const TrackBoneNames& names, TrackMarkState& state) {
  std::vector<Ref<Transform>> bones;
  FindBonesByName(hull, names.Bone, bones);
  for (int side = 0; side < 2; ++side) {
    std::vector<Ref<Transform>>& own = At(state.Sides, side).Bones;
    // A bone needs both the general fragment and that of its side in its name.
    std::ranges::copy_if(bones, std::back_inserter(own), [&](const Ref<Transform>& bone) {
      return bone->Name().find(side == 0 ? names.Left : names.Right) != std::string::npos;
    });
    // SampleBones takes front, middle and back by index, so it depends on this order.
    std::ranges::stable_sort(own, TrackBoneComparer{hull});
  }
}

// Blends position and right vector separately. The blended right vector is not normalized, so it
// can be slightly shorter than 1 while the vehicle turns.
Poses LerpPoses(const Poses& from, const Poses& to, float t) {
  Poses between;
  for (std::size_t i = 0; i < between.size(); ++i) {
    between[i] = {Vector3::Lerp(from[i].Position, to[i].Position, t), Vector3::Lerp(from[i].Right, to[i].Right, t)};
  }
  return between;
}

/// Extends the mark of one track, once per update.
class TrackMarkLayer {
 public:
  // Reads the directions of the hull once, so a layer is valid for one update only. It also refers
  // to the settings, state and mesh of the vehicle and must not outlive them.
  TrackMarkLayer(const TrackMarkSettings& settings, TrackMarkState& state, int side, TrackMarkMesh& mesh,
                 float probeLength)
      : settings(settings),
        hull(*settings.GetTransform()),
        up(hull.Up()),
        forward(hull.Forward()),
        spacing(state.Spacing),
        index(side),
        track(At(state.Sides, side)),
        mesh(mesh),
        probeLength(probeLength) {}

  /// Probes the ground at regular distances along the way of the track since the last update.
  void UpdateSide() {
    // After a cut, the previous poses are set to the current ones. The step is then zero, and no
    // mark is drawn across the gap.
    if (track.FirstSample) track.SampleBones(track.PreviousPoses);
    track.FirstSample = false;
    track.SampleBones(track.CurrentPoses);

    const Vector3 step = track.CurrentPoses[1].Position - track.PreviousPoses[1].Position;
    const Vector3 alongGround = Vector3::ProjectOnPlane(step, up);
    direction = alongGround.Normalized();
    // True if less than half of the step runs along the plane of the hull, which means a movement
    // steeper than 60 degrees to it. A track at rest does not count as jumping, since 0 < 0 is
    // false.
    isJumping = alongGround.Magnitude() < 0.5f * step.Magnitude();
    float way = step.Magnitude() + track.Leftover;
    // Probes are one spacing apart, whatever the frame rate. With a spacing of 0.08, a step of 0.2
    // and a leftover of 0.05 make a way of 0.25: three probes, and 0.01 is left for the next
    // update.
    const int count = TruncToInt32(way / spacing);
    const Vector3 lateral = Vector3::Cross(up, direction).Normalized() * track.SideSign;
    const float newWidth = SweptWidth(track.CurrentPoses, lateral), oldWidth = SweptWidth(track.PreviousPoses, lateral);
    for (int i = 0; i < count; ++i, way -= spacing) {
      // Starts at the previous poses and stops short of the current ones, which are the start of
      // the next update. Three probes lie at 0, 1/3 and 2/3.
      const float t = static_cast<float>(i) / static_cast<float>(count);
      track.ScratchPoses = LerpPoses(track.PreviousPoses, track.CurrentPoses, t);
      const bool grounded = ProbeGround(track.ScratchPoses);
      // SideSign is -1 on the left, so a positive offset moves the left mark to the right and the
      // right mark to the left.
      sample.Point -= hull.Right() * (track.SideSign * settings.LateralOffset);
      LaySample(grounded, Mathf::Lerp(oldWidth, newWidth, t));
    }
    track.Leftover = way;
    track.PreviousPoses = track.CurrentPoses;
  }

 private:
  /// Returns the width of the mark. A track that slides sideways leaves a mark up to half its length wide.
  float SweptWidth(const Poses& poses, const Vector3& lateral) const {
    const float half = settings.MarkWidth / 2;
    // Measures between opposite corners of the track. With a length of 3 m and a MarkWidth of 0.4,
    // sliding straight sideways gives 3 * 0.5 = 1.5 m. Driving straight ahead gives 0.2 m, which
    // is raised to 0.4.
    const Vector3 back = poses[2].Position + poses[2].Right * half, front = poses[0].Position - poses[0].Right * half;
    return std::max(std::fabs(Vector3::Dot(lateral, back - front)) * 0.5f, settings.MarkWidth);
  }

  // Casts along the hull's own downward direction, so probes stay perpendicular to the hull on a
  // slope.
  bool CastDown(const Vector3& from, RaycastHit& hit, float length) const {
    return Physics::Raycast(from, -up, hit, length, LayerMasks::Surfaces);
  }

  /// Finds the ground below the middle of the track, and stores it in `sample`.
  bool ProbeGround(const Poses& poses) {
    const BonePose& middle = poses[1];
    if (!CastDown(middle.Position, sample, 2 * probeLength)) return false;
    // With a probeLength of 0.5, ground nearer than 0.75 is accepted at once. Ground between 0.75
    // and 1 counts only if EndsGrounded agrees.
    if (sample.Distance >= 1.5f * probeLength && !EndsGrounded(poses)) return false;
    // The outer rays reach just 0.1 deeper than the middle one. If one of them misses, as beside a
    // ledge, the probe fails and the mark ends.
    const float length = sample.Distance + 0.1f;
    const Vector3 side = middle.Right * settings.SideRayOffset;
    RaycastHit a, b;
    const bool hasA = CastDown(middle.Position + side, a, length), hasB = CastDown(middle.Position - side, b, length);
    // The averages are written even if a ray has missed. LaySample does not extend the mark from
    // them, because it resets at a failed probe and again at the next good one.
    sample.Point = (a.Point + b.Point) * 0.5f;
    sample.Normal = (a.Normal + b.Normal) * 0.5f;
    return hasA && hasB;
  }
  /// Whether the ends of the track touch the ground. The mark continues over a dip, but not when the vehicle tips over
  /// its edge.
  bool EndsGrounded(const Poses& poses) const {
    RaycastHit hit;
    const float length = probeLength + 0.2f;
    // False only if the front finds no ground while the back does.
    return CastDown(poses[0].Position, hit, length) || !CastDown(poses[2].Position, hit, length);
  }

  void LaySample(bool grounded, float width) {
    // The first probe with ground after a gap only sets the start of the mark. A segment needs a
    // second one.
    if (!grounded || !track.WasGrounded) {
      ResetSide();
    } else if (!isJumping) {
      // While the track jumps, the end of the mark stays where it is and the track still counts as
      // grounded.
      ExtendMark(width);
    }
    track.WasGrounded = grounded;
  }

  void ExtendMark(float width) {
    // The share by which the mark is wider than normal, at most 1: a width of 0.6 with a MarkWidth
    // of 0.4 gives 0.5. A mark of normal width gives 0, and so no offset.
    const float excess = std::min(width / settings.MarkWidth, 2.0f) - 1;
    const Vector3 offset = (direction - forward * 0.5f) * (excess * settings.MarkWidth);
    const Vector3 position = sample.Point + Vector3::ProjectOnPlane(offset, sample.Normal);  // on the ground
    // The stored end does not move here, so short distances add up until they reach one spacing.
    if (Vector3::Distance(track.LastPosition, position) < spacing) return;
    // The absolute value lets a mark continue when the vehicle reverses along its own track. A
    // bend of more than about 41 degrees starts a new mark.
    const bool hasTurned = std::fabs(Vector3::Dot(track.LastDirection, direction)) < 0.75f;
    // For normals of length 1, this is a change of more than about 18 degrees. One flat quad could
    // not follow such an edge.
    const bool hasSlopeChanged = Vector3::Dot(sample.Normal, track.LastNormal) < 0.95f;
    if (hasTurned || hasSlopeChanged) return ResetSide();

    const float cosine = Vector3::Dot(forward, direction);
    mesh.AppendSegment(index, {.StartPosition = track.LastPosition,
                               .StartDirection = track.LastDirection,
                               .EndPosition = position,
                               .EndDirection = direction,
                               .Normal = sample.Normal,
                               .Width = width,
                               .UScale = width / settings.MarkWidth,
                               .UvCos = cosine > 0.95f  ? 1
                                        : cosine < 0.8f ? 0
                                                        : cosine,
                               .Connected = track.Connected});
    track.LastDirection = direction;
    track.LastPosition = position;
    track.LastNormal = sample.Normal;
    track.Connected = true;
  }

  /// Ends the mark. The next mark starts at `sample`.
  void ResetSide() {
    // Without movement the direction is zero, and an edge built from it would have no width. The
    // direction of the hull stands in for it.
    track.LastDirection = direction == Vector3::Zero ? forward : direction;  // can point sideways if the vehicle slides
    track.LastPosition = sample.Point;
    track.LastNormal = sample.Normal;
    track.Connected = false;
  }

  const TrackMarkSettings& settings;
  const Transform& hull;
  const Vector3 up, forward;
  const float spacing;
  const int index;
  TrackMarkSide& track;
  TrackMarkMesh& mesh;
  Vector3 direction;        // of the track, not of the vehicle: they differ in turns
  bool isJumping = false;   // whether the track mostly moves up or down, which leaves no mark
  const float probeLength;  // length of a suspension ray
  RaycastHit sample;
};

/// Draws the marks that tracks leave on the ground.
class TrackMarkSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<TrackMarkSettings> Settings;
    Has<TrackBoneNames> Names;
    Has<CombinedPartsComponent> Parts;
  };
  struct SettingsNode : Node {
    Has<TrackMarkSettings> Settings;
    Has<TrackMarkMesh> Mesh;
  };
  struct MarkNode : SettingsNode {
    Has<TrackMarkState> State;
  };
  struct PlacedNode : MarkNode {
    Lacks<DestroyedComponent> IsNoWreck;  // excluded, because a wreck also gets a MovementSnappedEvent
  };
  struct DrivingNode : MarkNode {
    Has<ChassisConfigComponent> Chassis;
  };
  struct FadingNode : SettingsNode {
    Has<RendererFadeComponent> Fade;
  };
  struct CameraNode : Node {
    Has<CameraComponent> Camera;
  };

  TrackMarkSystem() {
    On<&TrackMarkSystem::CreateState>();
    On<&TrackMarkSystem::CreateMesh>();
    On<&TrackMarkSystem::ScheduleFollowUp>();
    On<&TrackMarkSystem::Reset>();
    On<&TrackMarkSystem::InitAlpha>();
    On<&TrackMarkSystem::FollowFade>();
    On<&TrackMarkSystem::EndFade>();
    On<&TrackMarkSystem::Update>();
  }

  void CreateState(ComponentAddedEvent&, NewNode& vehicle) {
    vehicle.Entity->AddComponentOf<TrackMarkState>([&](TrackMarkState& state) { InitState(vehicle, state); });
  }
  // Hangs the mesh below the common root of the parts, not below the hull, because its vertices
  // are in world space.
  void CreateMesh(ComponentAddedEvent&, NewNode& vehicle) {
    vehicle.Entity->AddComponentOf<TrackMarkMesh>(
        [&](TrackMarkMesh& mesh) { mesh.Create(*vehicle.Settings, vehicle.Parts->Root->GetTransform()); });
    ResetWhenSettled(vehicle);
  }
  // A snap clears the marks at once through Reset. This schedules a second clearing for what is
  // laid while the vehicle drops.
  void ScheduleFollowUp(MovementSnappedEvent&, PlacedNode& vehicle) { ResetWhenSettled(vehicle); }

  void Reset(AnyOf<When<TrackMarkResetEvent, MarkNode>, When<MovementSnappedEvent, PlacedNode>>,
             Self<MarkNode> vehicle) {
    // The state of the tracks and the mesh are cleared together. If only the mesh were, the next
    // segment would still start at the old end of the mark.
    for (TrackMarkSide& track : vehicle->State->Sides) track.Cut();
    vehicle->Mesh->Clear();
    MaterialAlphaUtil::SetAlpha(vehicle->Settings->Material, vehicle->Settings->Alpha);
  }

  void InitAlpha(ComponentAddedEvent&, SettingsNode& vehicle) {
    // Folds the alpha of the material's colour into the setting: 0.8 * 0.5 gives 0.4. It
    // multiplies the stored value, so it must run only once per vehicle.
    vehicle.Settings->Alpha *= vehicle.Settings->Material->Color().A;
  }
  void FollowFade(LateFrameEvent&, FadingNode& vehicle) {
    // Starts from the stored Alpha in each frame, so the fade values do not multiply up.
    MaterialAlphaUtil::SetAlpha(vehicle.Settings->Material, vehicle.Settings->Alpha * vehicle.Fade->Value);
  }
  void EndFade(ComponentRemovedEvent&, FadingNode& vehicle) {
    MaterialAlphaUtil::SetAlpha(vehicle.Settings->Material, vehicle.Settings->Alpha);
  }

  void Update(LateFrameEvent&, DrivingNode& vehicle, All<Optional<CameraNode>> camera) {
    TrackMarkState& state = *vehicle.State;
    if (!camera || !camera->Camera->Enabled()) return CutAll(state);
    // Returns without a cut. The previous poses stay, and the next update covers the whole way of
    // the skipped frames.
    if (IsSkipped(*vehicle.Settings)) return;
    if (IsCameraNear(*vehicle.Settings, state)) {
      for (int side = 0; side < 2; ++side) {
        TrackMarkLayer(*vehicle.Settings, state, side, *vehicle.Mesh, vehicle.Chassis->MaxRayLength).UpdateSide();
      }
    } else {
      CutAll(state);
    }
    // Both sides are done by now, so one upload serves both marks.
    if (vehicle.Mesh->Dirty) vehicle.Mesh->Rebuild();
  }

 private:
  static void InitState(NewNode& vehicle, TrackMarkState& state) {
    const TrackMarkSettings& settings = *vehicle.Settings;
    // A MarkWidth of 0.4 with 5 segments per tile gives 0.08 m. UpdateSide divides by this
    // spacing, so it must not be 0.
    state.Spacing = settings.MarkWidth / static_cast<float>(settings.SegmentsPerTile);
    state.Sides[0].SideSign = -1;
    FindTrackBones(*settings.GetTransform(), *vehicle.Names, state);
  }

  /// Waits after a vehicle was placed, because it first drops onto its tracks.
  void ResetWhenSettled(const Node& vehicle) {
    NewEventOfType<TrackMarkResetEvent>().AttachNode(vehicle).ScheduleDelayed(0.3f);
  }

  /// Ends the marks of an invisible vehicle. Otherwise a mark would lead from where it was last seen to where it
  /// reappears.
  static void CutAll(TrackMarkState& state) {
    for (TrackMarkSide& track : state.Sides) track.Cut();
  }

  /// Below the best quality levels, marks are extended only in some frames.
  static bool IsSkipped(TrackMarkSettings& settings) {
    const int interval = 6 - GraphicsQuality();
    // At quality 4 the interval is 2: the counter goes to 1 and the frame is skipped, then to 2
    // and the marks are extended. From quality 5 upwards, no frame is skipped.
    if (interval > 0 && ++settings.FrameCounter % interval != 0) return true;
    settings.FrameCounter = 0;
    return false;
  }

  static bool IsCameraNear(const TrackMarkSettings& settings, TrackMarkState& state) {
    // The camera is looked up again only when the stored one is gone. Without a camera, the marks
    // are cut.
    if (!state.Camera) state.Camera = Camera::Main();
    return state.Camera && settings.MaxCameraDistance >= Vector3::Distance(state.Camera->GetTransform()->Position(),
                                                                           settings.GetTransform()->Position());
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, TrackMarkSystem);

}  // namespace game
