/*
 * Places markers above other vehicles and lifts them where their names would overlap. Place
 * projects the vehicle's position to the screen, poses and scales the marker there, and stores its
 * screen point, roof height, camera distance and aim flag in FollowerDistanceComponent. MakeRoom
 * reads these values from the last placement and writes Lift, which Place adds to the roof height
 * when it raises the content. Because they depend on each other's results, a change to one of
 * these fields affects both.
 */
#include "battle/hud/markers/screen_follower.h"

#include <algorithm>

#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/followers.h"
#include "battle/hud/markers/marker_room.h"
#include "battle/hud/markers/target_markers.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "model/vehicle/vehicle_heights.h"
#include "platform/machine/screen.h"
#include "platform/physics/hull.h"
#include "platform/ui/rect_transform.h"
#include "services/scene/scene_object_util.h"

namespace game {

const Ref<CanvasGroup>& ScreenFollower::CanvasGroup() {
  if (!cachedGroup) cachedGroup = GetComponent<platform::CanvasGroup>();
  return cachedGroup;
}

const Ref<Camera>& ScreenFollower::Camera() {
  if (!cachedCamera) cachedCamera = platform::Camera::Main();
  return cachedCamera;
}

Ref<EntityBehaviour> ScreenFollower::InstantiateContent(const Ref<EntityBehaviour>& prefab) {
  // Content can be replaced while an entity is attached. The old content lets go of its entity
  // first, because the callers in the header attach one right after this method returns.
  if (content) {
    content->DetachEntity();  // the entity can only be attached to one content
    SceneObjectUtil::Discard(content->GetGameObject());
  }
  content = Instantiate(prefab, GetTransform());
  HeightOffset = 1.2f;
  return content;
}

// The lower limit of 1 keeps the result above zero, because other methods divide by it. A height
// of 1440 gives 1.33, so Update sets the canvas scale to 0.75.
float WorldCanvasComponent::PixelsPerUnit() { return static_cast<float>(std::max(Screen::Height(), 1)) / 1080; }

float ScreenFollower::Width() const { return content ? content->GetComponent<RectTransform>()->Rect().Width : 0; }

void ScreenFollower::RaiseContent(float height) const {
  if (content) content->GetComponent<RectTransform>()->SetAnchoredPosition({0, height});
  const Ref<RectTransform> line = TintGraphic->GetRectTransform();  // below the content
  line->SetAnchoredPosition({0, height - 1});
  line->SetSizeDelta({Width(), 2});
}

void WorldLabelScaler::MatchScreenPixels(const Transform& reference, Transform& target, const Camera& camera) {
  // The factor is pi / 360: it halves the angle and converts degrees to radians. With 60 degrees
  // and 1080 pixels, the tangent is 0.577 and pixelsPerMetre is 935. At a depth of 10 metres and a
  // reference scale of 1, the scale is 10 / 935 = 0.0107.
  const float tangent = std::tan(camera.FieldOfView * 0.008726646f);
  const float pixelsPerMetre = static_cast<float>(camera.PixelHeight()) / (2 * tangent);  // at a depth of one metre
  const float scale =
      camera.WorldToViewportPoint(target.Position()).Z / pixelsPerMetre * (1 / reference.LocalScale().X);
  target.SetLocalScale({scale, scale, scale});
}

namespace {

class FollowerPlacementSystem : public EntityLookup {
 public:
  struct FollowerNode : Node {
    Has<ScreenFollower> Follower;
    Has<FollowerDistanceComponent> Distance;
  };
  struct AnchorNode : HudNodes::OtherVehicle {
    Has<SceneObjectComponent> Hull;
  };
  using CanvasNode = NodeWith<WorldCanvasComponent>;
  using TargetsNode = NodeWith<TargetMarkerPool>;

  FollowerPlacementSystem() {
    OnLate<&FollowerPlacementSystem::MakeRoom>();
    OnLate<&FollowerPlacementSystem::Place>();  // late, after the camera has moved
  }

  /// If two names would cover each other, moves the farther one above the nearer one, if there is room.
  void MakeRoom(LateFrameEvent& frame, CanvasNode&, All<NodeList<FollowerNode>> followers,
                All<NodeList<NodeWith<EdgeMarkerView>>> markers) {
    std::vector<FollowerNode*> byDistance;
    for (FollowerNode& follower : followers) {
      // An invisible marker that is already in range counts too, so that its place is ready when
      // it appears. Points with a depth of zero or less are not in front of the camera.
      const bool isWanted = follower.Follower->Alpha() > 0 || follower.Entity->HasComponentOf<FollowerInRangeState>();
      if (isWanted && follower.Distance->LastScreenPoint.Z > 0) byDistance.push_back(&follower);
    }
    // Earlier names get room first. Because false sorts before true, a marked vehicle at 50
    // metres, with (false, 2500), comes before an unmarked one at 20 metres, with (true, 400).
    // Equal keys keep their order.
    std::ranges::stable_sort(byDistance, {}, [](auto* follower) {
      return std::pair(!follower->Distance->IsAimedAt, follower->Distance->SqrCameraDistance);
    });
    MarkerRoom room;
    const float unit = WorldCanvasComponent::PixelsPerUnit(), farthest = FarthestLift * unit;
    for (const Rect& box : MarkerBarrier::Areas()) room.Block(box);
    for (const auto& marker : markers) {
      const auto isOfMarked = [&](const FollowerNode* follower) {
        return follower->Entity->IsInSameGroup<VehicleGroupComponent>(*marker.Entity);
      };
      if (marker.Its->IsAtEdge()) {
        room.Block(MarkerBarrier::AreaOf(*marker.Its->Content));
      } else if (marker.Its->Group->Alpha > 0 && std::ranges::none_of(byDistance, isOfMarked)) {
        // Only if the vehicle's name is hidden: otherwise the icon is directly above the name.
        room.Block(MarkerBarrier::AreaOf(*marker.Its->Icon));
      }
    }
    // Blocks everything above the upper edge of the screen, so that names are not lifted out of
    // view.
    room.Block({0, static_cast<float>(Screen::Height()), static_cast<float>(Screen::Width()), Mathf::Infinity});
    for (FollowerNode* follower : byDistance) {
      FollowerDistanceComponent& place = *follower->Distance;
      const Vector2 wanted = place.AboveRoof();
      const float width = (follower->Follower->Width() + Space) * unit;
      // A name that had room last time may go 1.2 pixels further: 73.2 instead of 72 at a height
      // of 1080. This stops names near the limit from switching back and forth.
      const std::optional<Rect> area =
          room.TakeAbove({wanted.X - width / 2, wanted.Y, width, HeightOf(*follower->Follower) * unit},
                         place.HasRoom ? farthest + Hysteresis : farthest);
      place.HasRoom = area.has_value();
      // Limits the change in both directions, to 5 pixels per frame at 60 frames per second.
      // Without room, the lift keeps its value.
      const float step = LiftSpeed * frame.DeltaTime;
      if (area) place.Lift += Mathf::Clamp(area->Y - wanted.Y - place.Lift, -step, step);
    }
  }

  void Place(LateFrameEvent&, FollowerNode& follower, OfSameVehicle<AnchorNode> anchor, All<CanvasNode> canvas,
             All<NodeList<TargetsNode>> targets) {
    const Camera& camera = *follower.Follower->Camera();
    Transform& place = *follower.Follower->GetTransform();
    const Vector3 position = anchor->Hull->GameObject->GetTransform()->Position();
    const Vector3 above = position + Vector3::Up * follower.Follower->HeightOffset;
    const Vector3 seen = camera.WorldToScreenPoint(above);
    const Vector3 snapped{std::nearbyint(seen.X), std::nearbyint(seen.Y), seen.Z};

    Vector3& last = follower.Distance->LastScreenPoint;
    // Compares with the stored point, not with the last frame, so slow drift still adds up: from
    // 100, a move to 100.9 is ignored, but 101.3 is stored as 101.
    const bool trembles = std::abs(seen.X - last.X) <= Hysteresis && std::abs(seen.Y - last.Y) <= Hysteresis;
    last = trembles ? Vector3{last.X, last.Y, seen.Z} : snapped;

    place.SetPose(camera.ScreenToWorldPoint(snapped), camera.GetTransform()->Rotation());
    // Has to follow SetPose, because the scale and the distance below are calculated from the
    // marker's new position.
    WorldLabelScaler::MatchScreenPixels(*canvas->Its->GetTransform(), place, camera);
    follower.Distance->SqrCameraDistance = (camera.GetTransform()->Position() - place.Position()).SqrMagnitude();
    const Vector3 roof = position + Vector3::Up * RoofHeight(*anchor->Entity);
    follower.Distance->Roof = camera.WorldToScreenPoint(roof).Y - seen.Y;
    // Rounds in screen pixels before converting to canvas units. A roof at 40.3 and a lift of 12.5
    // make 53 pixels, which are 26.5 units at a height of 2160.
    follower.Follower->RaiseContent(std::nearbyint(follower.Distance->Roof + follower.Distance->Lift) /
                                    WorldCanvasComponent::PixelsPerUnit());
    follower.Distance->IsAimedAt =
        std::ranges::any_of(targets, [&](const TargetsNode& node) { return node.Its->IsMarked(position); });
  }

 private:
  static constexpr float Hysteresis = 1.2f;  // pixels
  static constexpr float Space = 4, LiftSpeed = 300;
  // In pixels at a screen height of 1080. A name that is lifted further would be too far away from its vehicle.
  static constexpr float FarthestLift = 72;

  /// Returns the height of the roof above the vehicle's position, in metres. The turret is on top of the hull.
  static float RoofHeight(const IEntity& vehicle) {
    const auto* hull = vehicle.TryGetComponentOf<ModelSlotSource>();
    // Without a hull slot, the lowest hull gives the height.
    return VehicleHeights::HighestTurret +
           (hull && hull->Slot ? hull->Slot->LocalPosition().Y : VehicleHeights::LowestHull);
  }
  /// Enemies have an icon above their names, so they need more height.
  static float HeightOf(const ScreenFollower& follower) { return follower.Pinned ? 40.0f : 64.0f; }
};
INSTALL("HudInstaller.RegisterSystems", 500, FollowerPlacementSystem);

}  // namespace
}  // namespace game
