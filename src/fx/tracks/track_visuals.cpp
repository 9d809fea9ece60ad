/*
 * Makes tracks and wheels move visibly. When a vehicle appears, TrackWheelsSetupSystem builds the
 * wheels, pairs and followers of both sides from the prefab's settings. After that,
 * TrackVisualSystem finds the speed of each track in FrameEvent, adds it up to a distance, and
 * hands this to the wheels and to the scrolling track texture. In LateFrameEvent it places the
 * wheels. The distances are kept in TrackVisualSettings, the speeds in the tracks themselves.
 */
#include "fx/tracks/track_visuals.h"

#include "battle/camera/distance_check.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/track.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/graphics_quality.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "render/materials/paint_shader.h"
#include "services/math/math_util.h"

namespace game {

REGISTER(TrackVisualSettings);

namespace {

/// Finds the wheels of vehicles when they are created.
class TrackWheelsSetupSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<SceneObjectComponent> Model;
    Has<TrackVisualSettings> Settings;
  };
  struct RendererNode : Node {
    Has<PartRendererComponent> Hull;
  };

  TrackWheelsSetupSystem() { On<&TrackWheelsSetupSystem::CreateWheels>(); }

  // The renderer is optional: without one, the material and bones are left as they are, but the
  // wheels are still built.
  void CreateWheels(ComponentAddedEvent&, VehicleNode& vehicle, Self<Optional<RendererNode>> look) {
    TrackVisualSettings& settings = *vehicle.Settings;
    const Transform& root = *vehicle.Model->GameObject->GetTransform();
    if (look) {
      settings.TrackMaterial = VehiclePaintUtil::FindMaterialByFragment3(look->Hull->Renderer);
      HangOnBones(*look->Hull->Renderer, settings);
    }
    vehicle.Entity->AddComponentOf<TrackWheelsComponent>([&](TrackWheelsComponent& wheels) {
      wheels.Left = BuildWheels(settings.LeftWheels, root);
      wheels.Right = BuildWheels(settings.RightWheels, root);
    });
  }

 private:
  /// Connects the wheels with the bones of the hull's mesh, which contains them.
  static void HangOnBones(Renderer& hull, const TrackVisualSettings& settings) {
    auto* bent = dynamic_cast<SkinnedMeshRenderer*>(&hull);
    if (!bent) return;
    // A skinned mesh refers to its bones by index. The order must match the mesh: wheels and then
    // followers of the left side, then the same for the right.
    bent->Bones.clear();
    for (const TrackWheelsData* side : {&settings.LeftWheels, &settings.RightWheels}) {
      for (const auto* parts : {&side->WheelBones, &side->Followers})
        bent->Bones.insert(bent->Bones.end(), parts->begin(), parts->end());
    }
  }

  static TrackWheels BuildWheels(const TrackWheelsData& data, const Transform& root) {
    TrackWheels track;
    const int count = static_cast<int>(data.WheelBones.size());
    for (int i = 0; i < count; ++i) {
      const Ref<Transform>& bone = data.WheelBones[i];
      const Vector3& position = At(data.WheelPositions, i);
      // Stores how far the bone lies from its wheel position, in the space of the root.
      // WheelPositions needs an entry for each bone.
      track.Wheels.emplace_back(position, bone, root.InverseTransformPoint(bone->Position()) - position);
    }
    // Pairs and followers keep the addresses of wheels, so all wheels must be in place before this
    // loop. Each wheel is paired with the next: three wheels make two pairs.
    for (int i = 1; i < count; ++i) {
      TrackWheel &first = track.Wheels[i - 1], &second = track.Wheels[i];
      track.Pairs.push_back({&first, &second, Vector3::Distance(first.Position, second.Position)});
    }
    for (int i = 0; i < static_cast<int>(data.Followers.size()); ++i) {
      track.Followers.push_back(BuildFollower(data, i, track, root));
      // An empty list of radii leaves the default radius. Otherwise the list needs an entry for
      // each follower.
      if (!data.FollowerRadii.empty()) track.Followers.back().Radius = At(data.FollowerRadii, i);
    }
    for (int i = 0; i < static_cast<int>(data.SpinningWheels.size()); ++i) {
      track.SpinningWheels.emplace_back(data.SpinningWheels[i]);
      if (!data.SpinningRadii.empty()) track.SpinningWheels.back().Radius = At(data.SpinningRadii, i);
    }
    return track;
  }
  static WheelFollower BuildFollower(const TrackWheelsData& data, int index, TrackWheels& track,
                                     const Transform& root) {
    const Ref<Transform>& part = data.Followers[index];
    const int wheel = At(data.FollowerWheels, index);
    // A negative index marks a part that follows no wheel.
    if (wheel < 0) return WheelFollower(part);
    TrackWheel& reference = At(track.Wheels, wheel);
    return {part, &reference, root.InverseTransformPoint(part->Position()) - reference.Position};
  }
};

/// Moves tracks at their speed over the ground. Wheels rotate with them and follow its height.
class TrackVisualSystem : public EntityLookup {
 public:
  struct WheelsNode : Node {
    Has<SceneObjectComponent> Model;
    Has<DistanceCheck> Viewer;
    Has<TrackVisualSettings> Settings;
    Has<TrackWheelsComponent> Wheels;
  };
  struct TracksNode : Node {
    Has<ChassisComponent> Chassis;
    Has<DistanceCheck> Viewer;
    Has<TrackVisualSettings> Settings;
    Has<TrackWheelsComponent> Wheels;
    Has<TracksComponent> Tracks;
    Has<SpeedLimitComponent> Limits;
    Has<SpeedConfigComponent> Speed;
    Has<RigidbodyComponent> Body;
  };

  TrackVisualSystem() {
    On<&TrackVisualSystem::UpdateTracks>();
    On<&TrackVisualSystem::UpdateWheels>();
  }

  /// Runs in LateFrameEvent, after the visible hull has followed its body.
  void UpdateWheels(LateFrameEvent&, WheelsNode& vehicle) {
    if (!ShowsWheels(vehicle)) return;
    const TrackVisualSettings& settings = *vehicle.Settings;
    const Ref<Transform> root = vehicle.Model->GameObject->GetTransform();
    for (TrackWheels* track : {&vehicle.Wheels->Left, &vehicle.Wheels->Right}) {
      // Copied in each frame, so a change of the settings takes effect at once.
      track->RayLift = settings.WheelRayLift;
      track->Droop = settings.WheelDroop;
      if (settings.PairBumps) {
        track->Update(root, settings.WheelSpeed, settings.MaxPairStretch);
      } else {
        track->UpdateWithoutPairs(root, settings.WheelSpeed, settings.MaxPairStretch);
      }
    }
  }

  void UpdateTracks(FrameEvent& event, TracksNode& vehicle) {
    // Beyond this distance, speeds and distances stay as they are, and the tracks go on from there
    // when the viewer comes back.
    if (!vehicle.Viewer->IsWithin(Reach)) return;
    TrackVisualSettings& settings = *vehicle.Settings;
    const float seconds = event.DeltaTime;
    UpdateTrackSpeed(vehicle.Tracks->Left, vehicle, seconds);
    // The speed has to be updated first, because the distance is built from it. At a speed of 4, a
    // frame of 0.02 s adds 0.04.
    settings.LeftTrackDistance += seconds * vehicle.Tracks->Left.Speed * 0.5f;
    vehicle.Wheels->Left.SetDistance(settings.LeftTrackDistance);
    UpdateTrackSpeed(vehicle.Tracks->Right, vehicle, seconds);
    settings.RightTrackDistance += seconds * vehicle.Tracks->Right.Speed * 0.5f;
    vehicle.Wheels->Right.SetDistance(settings.RightTrackDistance);
    if (!settings.TrackMaterial) return;
    // Keeps only the fraction, so the shader gets small numbers however far the vehicle has
    // driven. A scaled distance of 2.5 becomes -0.5; the minus sign sets the direction of the
    // scrolling.
    auto scroll = [&](float distance) { return std::fmod(-distance * settings.ScrollScale, 1.0f); };
    // The offsets travel as a colour: red for the left track, green for the right.
    settings.TrackMaterial->SetColor(PaintShaderIds::TrackScroll,
                                     {scroll(settings.LeftTrackDistance), scroll(settings.RightTrackDistance), 0, 0});
  }

 private:
  static constexpr float Reach = 50;  // metres

  /// At low quality, only the wheels of the player's own vehicle move.
  static bool ShowsWheels(WheelsNode& vehicle) {
    if (GraphicsQuality() < 2) return vehicle.Entity->HasComponentOf<DriveInputComponent>();
    return vehicle.Viewer->IsWithin(Reach);
  }

  static void UpdateTrackSpeed(Track& track, TracksNode& vehicle, float seconds) {
    if (IsGroundedUpright(track, *vehicle.Body->Transform())) return GroundedTrackSpeed(track, vehicle, seconds);
    const float most = vehicle.Limits->MaxSpeed;
    const float move = vehicle.Chassis->EffectiveMoveAxis, turn = vehicle.Chassis->EffectiveTurnAxis;
    // Without ground, the axes alone set the speed. With a limit of 10, turning on the spot at
    // full axis gives -5 on side 1 and 5 on side -1. Driving and turning together would give 15 on
    // side -1, which the clamp cuts to 10.
    const float wanted = -turn * most * 0.5f * static_cast<float>(track.Side) + most * move;
    track.ApproachSpeed(Mathf::Clamp(wanted, -most, most), seconds * vehicle.Speed->Acceleration);
  }

  static bool IsGroundedUpright(const Track& track, const Transform& body) {
    // A vehicle on its roof counts as being in the air, even if a track has contacts.
    return body.Up().Y > 0 && track.ContactCount > 0;
  }

  static void GroundedTrackSpeed(Track& track, TracksNode& vehicle, float seconds) {
    const float speed = GroundRelativeSpeed(track, *vehicle.Body->Transform());
    if (KeepsGroundSpeed(track, *vehicle.Chassis, speed)) {
      track.Speed = speed;
    } else {
      // A slipping track creeps towards a small speed: a full move axis without turning aims at
      // 0.05. It gets there at the vehicle's acceleration, without a jump.
      track.ApproachSpeed(FreeSpin(*vehicle.Chassis, track) * 0.05f, seconds * vehicle.Speed->Acceleration);
    }
  }

  static float GroundRelativeSpeed(const Track& track, const Transform& body) {
    // Subtracts the velocity of the ground, so a track stands still on a platform that carries the
    // vehicle along.
    return Vector3::Dot(body.Forward(), track.BodyVelocity - track.GroundVelocity);
  }

  /// False if the track slips: the vehicle hardly moves although its engine pulls.
  static bool KeepsGroundSpeed(const Track& track, const ChassisComponent& chassis, float speed) {
    const float spin = FreeSpin(chassis, track);
    // The track also keeps the ground speed if nothing drives it, or if it rolls against the
    // drive. A speed of 0.02 with a spin of 1 slips, but -0.02 does not, as when the vehicle
    // slides back down a slope.
    return std::fabs(speed) > 0.04f || spin == 0 || MathUtil::DeadZoneSign(speed, 0.01f) * MathUtil::Sign(spin) == -1;
  }

  static float FreeSpin(const ChassisComponent& chassis, const Track& track) {
    const float move = chassis.EffectiveMoveAxis;
    const float turn = static_cast<float>(track.Side) * chassis.EffectiveTurnAxis;
    // Turning on the spot runs the sides in opposite directions at half strength.
    if (move == 0) return turn * 0.5f;
    // In a curve, one side keeps the full speed and the other drops to half: with both axes at 1,
    // side 1 gets (1 + 3) * 0.25 = 1 and side -1 gets (-1 + 3) * 0.25 = 0.5.
    return turn != 0 ? (turn + 3) * move * 0.25f : move;
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, TrackWheelsSetupSystem);
INSTALL("EffectsInstaller.Install", 500, TrackVisualSystem);

}  // namespace game
