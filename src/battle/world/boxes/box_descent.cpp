/*
 * Computes the whole descent of a box once, as a plan, and then poses the box from the time since
 * its drop, so a client that joins late continues at the right place. BoxDropSystem writes the
 * plan into BoxFallState and starts or skips the descent, BoxFallSystem moves the box down, and
 * BoxLandingSystem turns it onto the slope. The systems do not call each other: each adds marker
 * components that complete or end the nodes of the next. The path is DescentStartedMarker,
 * FallDoneMarker, LandedMarker, TiltDoneMarker, and a skipped box leaves it early through
 * DescentSkippedMarker.
 */
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/effects/effect_instance.h"
#include "battle/world/objects/prefab_instance.h"
#include "content/assets/optional_asset.h"
#include "framework/system.h"
#include "platform/graphics/renderer.h"
#include "platform/physics/physics.h"
#include "services/boot/engine_state.h"
#include "services/math/game_layers.h"
#include "services/math/mend_number.h"
#include "services/scene/entity_extensions.h"
#include "ui/building/component_util.h"

namespace game {

void BoxDropSettings::Mend() {
  // PrepareDescent divides by FallSpeed and by AlignSpeed, so both get a lower limit above zero.
  // The other values may be zero or negative.
  MendNumber("a box's FallSpeed", FallSpeed, 0.1f, 1000, 5);
  MendNumber("a box's SpinRate", SpinRate, -3600, 3600, 0);
  MendNumber("a box's SwingFrequency", SwingFrequency, -100, 100, 0);
  MendNumber("a box's SwingAmplitude", SwingAmplitude, -90, 90, 0);
  MendNumber("a box's AlignSpeed", AlignSpeed, 1, 3600, 30);
}

namespace {

/// Returns the seconds since the box was dropped. `GameTime` is a float: after two days, its steps are longer than a
/// frame. Therefore the seconds come from the frame clock, which is corrected only when it is far off.
float SecondsSinceDrop(BoxFallState& fall, const BoxDropTimeComponent& drop) {
  constexpr double mostOff = 0.25;
  // With StartedAt at 100, a frame clock of 103.1 and a game time of 3.0 s since the drop, the
  // difference is 0.1, so StartedAt stays and the result is 3.1. If the game time says 2.5 s, the
  // difference is 0.6, StartedAt becomes 100.6 and the result is 2.5.
  const double now = Clocks().Unscaled, since = GameTime::Now() - drop.StartTime;
  // The negated comparison is also true for NaN, the initial value of StartedAt, so the first call
  // sets the start. With `>= mostOff` instead, StartedAt would stay NaN.
  if (!(std::fabs(now - fall.StartedAt - since) < mostOff)) fall.StartedAt = now - since;
  return static_cast<float>(now - fall.StartedAt);
}

/// Plans and starts the descent of boxes.
class BoxDropSystem : public EntityLookup {
 public:
  struct BoxNode : Node {
    Has<BoxDropSettings> Settings;
    Has<BoxPositionComponent> Place;
    Has<BoxRotationComponent> Heading;
    Has<PrefabInstanceComponent> Box;
  };
  struct PlannedNode : BoxNode {
    Has<BoxFallState> Fall;
    Has<BoxDropTimeComponent> Drop;
  };
  // A box that still has to fall and whose kind asset has supplied a BoxCanopySource.
  // FallDoneMarker excludes skipped boxes and those whose asset arrives after the landing.
  struct HangingNode : PlannedNode {
    Has<BoxCanopySource> Look;
    Has<DescentStartedMarker> HasStarted;
    Lacks<FallDoneMarker> Falls;
  };
  struct SkippedNode : PlannedNode {
    Has<DescentSkippedMarker> IsSkipped;
  };
  struct CanopyNode : Node {
    Has<BoxFallState> Fall;
    Has<CanopyComponent> Hanging;
  };

  struct LandedNode : PlannedNode {
    Has<CanopyComponent> Hanging;
    Has<FallDoneMarker> HasFallen;
  };

  struct EffectSourceNode : Node {
    Has<PrefabInstanceComponent> Box;
    Has<BoxEffectSource> Source;
  };
  // Leaves out the entities that DetachedEffectSystem creates. That system releases their effect
  // itself, and a second release would follow when the entity is deleted.
  struct EffectNode : Node {
    Has<BoxEffectComponent> Own;
    Lacks<DetachedEffectMarker> IsBox;
  };

  BoxDropSystem() {
    On<&BoxDropSystem::PrepareDescent>();
    On<&BoxDropSystem::DropPlan>();
    On<&BoxDropSystem::BeginDescent>();
    On<&BoxDropSystem::HangOnCanopy>();
    On<&BoxDropSystem::MeasureCanopy>();
    On<&BoxDropSystem::FoldCanopy>();
    On<&BoxDropSystem::ReleaseCanopy>();
    On<&BoxDropSystem::LandWithoutDescent>();
    On<&BoxDropSystem::SpawnBoxEffect>();
    On<&BoxDropSystem::ReleaseBoxEffect>();
    On<&BoxDropSystem::RequestBoxAsset>();
  }

  // Builds the plan in a fixed order: the height and the landing point are needed for the rest
  // position, and its height gives the duration. A drop from 50 m to a rest height of 0 m at 5 m/s
  // takes 10 s. The plan is attached only when it is complete, because adding it makes the box a
  // PlannedNode.
  void PrepareDescent(ComponentAddedEvent&, BoxNode& box) {
    if (!box.Box->Instance) return;  // null if the battle of the box is over
    box.Settings->Mend();
    const Vector3& start = box.Place->Position;
    auto fall = std::make_shared<BoxFallState>();
    fall->BoxHeight = HeightOf(*box.Box->Instance);
    FindLanding(start, *fall, *box.Heading);
    ComputeRestPosition(start, *fall);
    fall->FallDuration = (start.Y - fall->RestPosition.Y) / box.Settings->FallSpeed;
    // The angle between the normal and the vertical is the angle of the slope: 30 degrees at an
    // AlignSpeed of 30 take 1 s. On level ground both fields keep their zero values, and StartTilt
    // ends the tilt at once.
    if (!(fall->LandingNormal == Vector3::Up)) {
      fall->TiltDuration = std::acos(fall->LandingNormal.Y) * Mathf::Rad2Deg / box.Settings->AlignSpeed;
      fall->TiltAxis = Vector3::Cross(Vector3::Up, fall->LandingNormal);
    }
    box.Entity->AddComponent(fall);
  }

  /// Removes the plan of the descent, because the server can send new settings.
  void DropPlan(ComponentRemovedEvent&, BoxNode& box) {
    EntityExtensions::RemoveComponents<CanopyComponent, BoxFallState, DescentStartedMarker, DescentSkippedMarker,
                                       FallDoneMarker, LandedMarker, TiltDoneMarker>(*box.Entity);
  }

  void BeginDescent(ComponentAddedEvent&, PlannedNode& box) {
    // A box below a roof cannot come down from the sky, and one whose time is already over has
    // nothing left to show. Both are put on the ground by LandWithoutDescent.
    if (IsCovered(box.Place->Position) || IsDescentComplete(*box.Fall, *box.Drop)) {
      // The order of the three markers matters. DescentSkippedMarker comes before FallDoneMarker,
      // or the box would match FallenNode and start to tilt. FallDoneMarker comes before
      // DescentStartedMarker, or the box would briefly count as falling and get a canopy.
      box.Entity->AddComponentIfAbsent<DescentSkippedMarker>();
      box.Entity->AddComponentIfAbsent<FallDoneMarker>();
    }
    box.Entity->AddComponentIfAbsent<DescentStartedMarker>();
  }

  /// Adds the canopy. The kind of the box can arrive late or never, so the box also falls without a canopy.
  void HangOnCanopy(ComponentAddedEvent&, HangingNode& box) {
    if (!box.Look->Canopy) return;
    EffectInstanceRequest request;
    request.Prefab = box.Look->Canopy;
    // The handler of the request fills in Instance during this call. If it stays null,
    // HangDistance stays 0 and the box turns without swinging sideways.
    ScheduleEventOnNode(request, box);
    const Ref<Transform>& canopy = request.Instance;
    if (!canopy) return;
    canopy->SetParent(box.Box->Instance->GetTransform());
    canopy->SetLocalPosition({0, box.Fall->BoxHeight, 0});
    canopy->SetRotation(Quaternion::Identity);
    // FoldCanopy leaves a canopy shrunk when it is released, so a reused one needs its full size
    // back. This comes before CanopyComponent is added, because MeasureCanopy then reads the
    // bounds.
    canopy->SetLocalScale(Vector3::One);
    for (const Ref<Transform>& part : canopy->Children()) part->SetLocalRotation(Quaternion::Identity);
    Ref<GameObject> object = canopy->GetGameObject();
    box.Entity->AddComponentOf<CanopyComponent>([&](CanopyComponent& hanging) { hanging.Canopy = object; });
    EngineState::AttachComponentsInChildren(object, *box.Entity);
    object->SetActive(true);  // last, because the effect can end immediately
  }

  // Puts the point around which the box swings in the middle of the canopy, which begins at the
  // top of the box. A box of 2 m under a canopy with a half height of 1.5 m swings at a distance
  // of 3.5 m.
  void MeasureCanopy(ComponentAddedEvent&, CanopyNode& box) {
    box.Fall->CanopyHalfHeight = FindInObject<Renderer>(box.Hanging->Canopy)->Bounds().Extents.Y;
    box.Fall->HangDistance = box.Fall->CanopyHalfHeight + box.Fall->BoxHeight;
  }
  /// Shrinks the canopy after the landing.
  void FoldCanopy(AnyOf<ComponentAddedEvent, FrameEvent>, LandedNode& box) {
    constexpr float duration = 0.7f;  // seconds
    // Counts from the planned end of the fall, not from the moment the marker was added. After
    // 0.35 s the canopy has half its size. At 0.7 s its component is removed, and ReleaseCanopy
    // gives the object back.
    const float landed = SecondsSinceDrop(*box.Fall, *box.Drop) - box.Fall->FallDuration;
    const float progress = Mathf::Clamp01(landed / duration);
    if (progress == 1) return box.Entity->RemoveComponentOf<CanopyComponent>();
    if (box.Hanging->Canopy) box.Hanging->Canopy->GetTransform()->SetLocalScale(Vector3::One * (1 - progress));
  }
  void ReleaseCanopy(ComponentRemovedEvent&, CanopyNode& box) { EffectInstances::Release(box.Hanging->Canopy); }

  void SpawnBoxEffect(ComponentAddedEvent&, EffectSourceNode& box) {
    if (!box.Box->Instance) return;
    EffectInstanceRequest request;
    request.Prefab = AsGameObject(box.Source->Effect);
    ScheduleEventOnNode(request, box);
    Ref<Transform> place = request.Instance, original = request.Prefab->GetTransform();
    place->SetParent(box.Box->Instance->GetTransform(), false);
    place->SetLocalPosition(original->LocalPosition());  // a reused effect can have another position and size
    place->SetLocalRotation(original->LocalRotation());
    place->SetLocalScale(original->LocalScale());
    Ref<GameObject> effect = place->GetGameObject();
    // The link is fetched or added, because a reused effect can still carry the one from its last
    // box. It must name this box before the effect becomes active.
    ComponentUtil::GetOrAdd<EffectEntityLink>(effect)->Entity = box.Entity->Share();
    box.Entity->AddComponentOf<BoxEffectComponent>([&](BoxEffectComponent& own) { own.Effect = effect; });
    effect->SetActive(true);
  }
  // Once Detach has handed the effect over, the box must leave it alone, since it is still
  // shrinking elsewhere.
  void ReleaseBoxEffect(ComponentRemovedEvent&, EffectNode& box) {
    if (!box.Own->Detached) EffectInstances::Release(box.Own->Effect);
  }

  // Applies to every entity with a ModelKeyComponent, not only to boxes.
  void RequestBoxAsset(ComponentAddedEvent&, NodeWith<ModelKeyComponent>& object) {
    OptionalAsset::Request(*object.Entity, object.Its->Key, ClassOf<PrefabAssetComponent>());
  }

  // Overwrites the drop position with the ground point, then signals the change so that
  // BoxAppearanceSystem::ApplyPose moves the model. Without ground below, the box keeps its pose.
  void LandWithoutDescent(ComponentAddedEvent&, SkippedNode& box) {
    RaycastHit hit;
    if (!GroundRay(box.Place->Position, hit)) return;
    box.Place->Position = hit.Point;
    box.Heading->Angles = LandingRotation(hit, box).EulerAngles();
    ScheduleEventOfTypeOnNode<BoxPoseSignal>(box);
  }

 private:
  float HeightOf(const GameObject& model) const {
    if (const Ref<BoxCollider> shape = model.GetComponent<BoxCollider>()) return shape->Size.Y;
    Logger->Format(LogLevel::Warn, "{0} has no BoxCollider: its height is taken as 0", model.Name());
    return 0;
  }
  // The ray starts half a metre higher, so that a point lying on the ground or slightly below it
  // still finds the ground.
  static bool GroundRay(const Vector3& point, RaycastHit& hit) {
    return Physics::Raycast(point + Vector3::Up * 0.5f, Vector3::Down, hit, Physics::Endless, LayerMasks::Ground);
  }
  static bool IsCovered(const Vector3& point) {
    return Physics::Raycast(point, Vector3::Up, Physics::Endless, LayerMasks::Surfaces);
  }
  static bool IsDescentComplete(const BoxFallState& fall, const BoxDropTimeComponent& drop) {
    // With a fall of 10 s and a tilt of 2 s, the progress at 11.99 s is 0.995, which counts as
    // complete.
    float progress = GameTime::Now().ProgressOver(drop.StartTime + fall.FallDuration, fall.TiltDuration);
    return std::fabs(progress - 1) < 0.01f;
  }

  /// Finds the landing point. The box gets the rotation of the object that it lands on.
  static void FindLanding(const Vector3& start, BoxFallState& fall, BoxRotationComponent& heading) {
    RaycastHit hit;
    // A normal that does not point upwards is refused, because ComputeRestPosition divides by its
    // Y. The start then serves as a level landing point.
    if (GroundRay(start, hit) && hit.Normal.Y > 0) {
      fall.LandingPoint = hit.Point;
      fall.LandingNormal = hit.Normal;
      heading.Angles = hit.Transform()->EulerAngles();
    } else {
      fall.LandingPoint = start;
      fall.LandingNormal = Vector3::Up;
    }
  }

  /// On a slope, the uphill edge of the box touches the ground first, and the box then tilts around this edge. If the
  /// slope is less steep below this edge, the box comes to rest further uphill.
  static void ComputeRestPosition(const Vector3& start, BoxFallState& fall) {
    const Vector3& normal = fall.LandingNormal;
    Vector3 across = Vector3::Cross(normal, Vector3::Up).Normalized();
    // The probe lies half a box height uphill of the start, above the uphill edge; the box is
    // treated as being as wide as it is high.
    Vector3 probe = start + Vector3::Cross(across, Vector3::Up) * (fall.BoxHeight * 0.5f);
    Vector3 uphill = Vector3::Cross(across, normal);
    // Dividing by the normal's Y turns the horizontal half width into a distance along the slope.
    // For a height of 2 m and a slope of 60 degrees, Y is 0.5 and the length is 2 m, which is 1 m
    // horizontally.
    float length = fall.BoxHeight * 0.5f / normal.Y;
    fall.RestPosition = fall.LandingPoint + uphill * length;
    RaycastHit hit;
    if (!GroundRay(probe, hit)) return;
    float low = fall.LandingPoint.Y, high = fall.RestPosition.Y;
    // Both comparisons are strict, so `high - low` is above zero in the division. With low 0, high
    // 1 and the ground under the edge at 0.75, the rest position moves uphill by a further quarter
    // of the length.
    if (low < hit.Point.Y && hit.Point.Y < high) {
      fall.RestPosition += uphill * (length * (high - hit.Point.Y) / (high - low));
    }
  }

  // Gives the heading that MoveBox would reach at the end of the fall, so skipped boxes face the
  // same way as fallen ones. The heading is applied first, then the tilt onto the slope.
  static Quaternion LandingRotation(const RaycastHit& hit, const SkippedNode& box) {
    float heading = box.Fall->FallDuration * box.Settings->SpinRate + hit.Transform()->EulerAngles().Y;
    return Quaternion::FromToRotation(Vector3::Up, hit.Normal) * Quaternion::Euler(0, heading, 0);
  }
};

/// Moves boxes while they fall.
class BoxFallSystem : public EntityLookup {
 public:
  struct FallingNode : BoxDropSystem::PlannedNode {
    Has<DescentStartedMarker> HasStarted;
    Lacks<FallDoneMarker> Falls;
  };

  BoxFallSystem() {
    On<&BoxFallSystem::PlaceAtStart>();
    On<&BoxFallSystem::Fall>();
  }

  // Poses the box as soon as it starts to fall, without waiting for the next frame.
  void PlaceAtStart(ComponentAddedEvent&, FallingNode& box) { MoveBox(box); }
  void Fall(FrameEvent&, FallingNode& box) { MoveBox(box); }

 private:
  static void MoveBox(FallingNode& box) {
    if (!box.Box->Instance) return;
    BoxFallState& fall = *box.Fall;
    const BoxDropSettings& settings = *box.Settings;
    Transform& transform = *box.Box->Instance->GetTransform();
    // Before the drop time the box waits at its start. At the end, the clamp returns FallDuration
    // itself, which makes the exact comparison below reliable.
    float time = Mathf::Clamp(SecondsSinceDrop(fall, *box.Drop), 0, fall.FallDuration);
    // The phase counts back from the landing, so the swing is 0 at touchdown and the box lands
    // upright. With a frequency of 2 and an amplitude of 10, half a second earlier it is sin(1) *
    // 10, about 8.4 degrees.
    float swing = std::sin((fall.FallDuration - time) * settings.SwingFrequency) * settings.SwingAmplitude;
    float heading = box.Heading->Angles.Y + time * settings.SpinRate;
    transform.SetRotation(Quaternion::Euler(swing, heading, transform.EulerAngles().Z));

    // Reads back the rotation that was just set, so the rotation must come first. The offsets are
    // the horizontal part of the line from the swing point to the box: at 10 degrees and 3.5 m,
    // about 0.6 m. The height ignores the swing, so the box reaches the rest height exactly at
    // FallDuration.
    Vector3 angles = transform.EulerAngles() * Mathf::Deg2Rad;
    float offsetX =
        std::sin(angles.Z) * std::cos(angles.X) - std::cos(angles.Z) * std::sin(angles.Y) * std::sin(angles.X);
    float offsetZ = -std::cos(angles.Y) * std::sin(angles.X);
    const Vector3& start = box.Place->Position;
    transform.SetPosition({start.X + offsetX * fall.HangDistance, start.Y - time * settings.FallSpeed,
                           start.Z + offsetZ * fall.HangDistance});
    if (time == fall.FallDuration) CompleteFall(*box.Entity);
  }

  static void CompleteFall(IEntity& box) {
    box.AddComponentIfAbsent<BoxWaitingMarker>();
    box.AddComponentIfAbsent<FallDoneMarker>();
  }
};

/// Tilts boxes onto the slope where they have landed.
class BoxLandingSystem : public EntityLookup {
 public:
  struct FallenNode : BoxDropSystem::PlannedNode {
    Has<FallDoneMarker> HasFallen;
    Lacks<DescentSkippedMarker> Descended;
  };
  struct TiltingNode : FallenNode {
    Has<LandedMarker> HasLanded;
    Lacks<TiltDoneMarker> Tilts;
  };
  struct TiltedNode : FallenNode {
    Has<TiltDoneMarker> HasTilted;
  };

  BoxLandingSystem() {
    On<&BoxLandingSystem::StartTilt>();
    On<&BoxLandingSystem::TiltStep>();
    On<&BoxLandingSystem::SnapToRest>();
  }

  // A client that joins after the tilt gets both markers here, and SnapToRest then does the whole
  // turn at once.
  void StartTilt(ComponentAddedEvent&, FallenNode& box) {
    const BoxFallState& fall = *box.Fall;
    box.Entity->AddComponentIfAbsent<LandedMarker>();
    float progress = GameTime::Now().ProgressOver(box.Drop->StartTime + fall.FallDuration, fall.TiltDuration);
    if (progress == 1 || fall.LandingNormal == Vector3::Up) box.Entity->AddComponentIfAbsent<TiltDoneMarker>();
  }

  void TiltStep(FrameEvent&, TiltingNode& box) {
    BoxFallState& fall = *box.Fall;
    if (!box.Box->Instance) return;
    Transform& transform = *box.Box->Instance->GetTransform();
    float landed = SecondsSinceDrop(fall, *box.Drop) - fall.FallDuration;
    // The box tilts no further than the slope.
    float target = Mathf::Clamp(landed, 0, fall.TiltDuration) * box.Settings->AlignSpeed;
    // The step is the difference between the angle due now and the present one, so a slow frame is
    // caught up. At 30 degrees/s, 0.5 s after landing, 15 degrees are due; a box at 12 turns by 3.
    float step = target - Vector3::Angle(transform.Up(), Vector3::Up);
    transform.RotateAround(fall.RestPosition, fall.TiltAxis, step);
    // If the remaining angle is no larger than this step, the tilt ends here and SnapToRest turns
    // the rest.
    if (step >= Vector3::Angle(fall.LandingNormal, transform.Up())) box.Entity->AddComponentIfAbsent<TiltDoneMarker>();
  }

  void SnapToRest(ComponentAddedEvent&, TiltedNode& box) {
    const BoxFallState& fall = *box.Fall;
    if (!box.Box->Instance) return;
    Transform& transform = *box.Box->Instance->GetTransform();
    transform.RotateAround(fall.RestPosition, fall.TiltAxis, Vector3::Angle(fall.LandingNormal, transform.Up()));
    Vector3 angles = transform.EulerAngles();
    // Restores the heading from the end of the fall, which the turn around the tilt axis can
    // change.
    angles.Y = box.Heading->Angles.Y + box.Settings->SpinRate * fall.FallDuration;
    transform.SetEulerAngles(angles);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, BoxDropSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, BoxFallSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, BoxLandingSystem);

}  // namespace game
