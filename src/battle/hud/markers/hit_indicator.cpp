#include "battle/hud/markers/hit_indicator.h"

#include "battle/camera/distance_check.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/hits/impact_event.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/shader.h"
#include "platform/physics/layers.h"
#include "platform/physics/physics.h"
#include "platform/ui/image.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

constexpr std::string_view ColourProperty = "_Color", FramesProperty = "_MainTex";

const std::string MarkShader =
    Shader::Define({.Name = "HitMark", .Queue = 3000, .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1)}}});

}  // namespace

void HitMarkView::Init(IEntity& entity, const HitMarkPlacement& place) {
  SetPlacement(place);
  Intensity = 1;
  Setup();
  Place(place);
  NextFrame();
  markEntity = entity.Share();
  Binding->AttachEntity(entity);
  GetGameObject()->SetActive(true);
}

void HitMarkView::SetPlacement(const HitMarkPlacement& place) {
  placement = place;
  const float side = std::min(place.CanvasSize.X, place.CanvasSize.Y);
  width = MinWidth > side * WidthFraction ? MinWidth : std::min(MaxWidth, side * WidthFraction);
  const float byDistance = std::max(MinLength, place.Distance * DistanceLengthFactor);
  length = MinLength > side * LengthFraction ? MinLength : std::min({MaxLength, byDistance, side * LengthFraction});
}

void HitMarkView::Setup() {
  frameTimer = Alpha = 0;
  frameInterval = 1 / static_cast<float>(FramesPerSecond);
  frameWidth = 1 / static_cast<float>(FrameCount);
  currentFrame = -1;
  if (!material) Graphic->SetMaterial(material = Instantiate(Graphic->Material()));
  material->SetTextureScale(FramesProperty, {frameWidth, 1});
}

void HitMarkView::Place(const HitMarkPlacement& place) {
  Head->SetLocalPosition({place.CanvasPoint.X, place.CanvasPoint.Y, 0});
  Head->SetLocalRotation(Quaternion::LookRotation(Vector3::Forward, place.Direction));
  UpdateOffset(place);
  ApplySize();
}

void HitMarkView::UpdateOffset(const HitMarkPlacement& place) {
  const bool isOnSide = std::abs(std::abs(place.EdgePoint.X - 0.5f) - 0.5f) <= 0.001f;
  const float angle = EdgeAngle(place.Direction, isOnSide ? Vector3::Up : Vector3::Right);
  const float behindEdge = width * 0.5f / std::tan(angle * Mathf::Deg2Rad);
  if (std::isfinite(behindEdge)) offset = behindEdge;
}

float HitMarkView::EdgeAngle(const Vector3& a, const Vector3& b) {
  const float angle = Vector3::Angle(a, b);
  return angle > 90 ? 180 - angle : angle;
}

void HitMarkView::NextFrame() {
  const int drawn = Random::Range(0, FrameCount);
  currentFrame = drawn != currentFrame ? drawn : (drawn + 1) % FrameCount;
  material->SetTextureOffset(FramesProperty, {static_cast<float>(currentFrame) * frameWidth, 0});
}

void HitMarkView::Tick() {
  if (frameTimer > 0) {
    frameTimer -= Time::DeltaTime();
  } else {
    NextFrame();
    frameTimer = frameInterval;
  }
}

void HitMarkView::ApplySize() {
  const float strip = offset + length * Mathf::Clamp01(Intensity);
  Head->SetSizeDelta({width, 5});
  Tail->SetSizeDelta({width, strip});
  Tail->SetLocalPosition({0, strip * 0.5f - offset, 0});
}

void HitMarkView::ApplyLook() {
  ApplySize();
  material->SetColor(ColourProperty, {1, 1, 1, Alpha});
}

void HitMarkView::Finish() { EngineAccess::SendEventToBoundEntity<HitMarkEndedEvent>(markEntity); }

void HitMarkView::DeleteEntity() {
  auto entity = std::exchange(markEntity, nullptr);
  if (entity && entity->IsAlive() && EngineAccess::EngineService) EngineAccess::DeleteEntity(*entity);
}

namespace {

/// Shows on the screen from which direction the player's vehicle was hit.
class HitIndicatorSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Kind;
    Has<SceneObjectComponent> Turret;
    Has<VehicleGroupComponent> Vehicle;
    Lacks<VehiclePartsComponent> IsNoVehicle;
  };
  struct SourceNode : WeaponNode {
    Has<HitMarkTimeComponent> LastMark;
    Has<HitMarkSourceMarker> IsSource;
  };
  using DistanceNode = NodeWith<DistanceCheck>;
  using AreaNode = NodeWith<HitIndicatorArea>;
  using MarkNode = NodeWith<HitMarkView>;

  HitIndicatorSystem() {
    On<&HitIndicatorSystem::Setup>();
    On<&HitIndicatorSystem::TryShow>();
    OnLate<&HitIndicatorSystem::UpdateMarks>();
    On<&HitIndicatorSystem::Detach>();
    On<&HitIndicatorSystem::DestroyMark>();
  }

  void Setup(ComponentAddedEvent&, WeaponNode& weapon, All<NodeWith<HudDisplaySettings>> settings) {
    if (!settings->Its->HitMarks) return;
    weapon.Entity->AddComponentIfAbsent<HitMarkTimeComponent>();
    weapon.Entity->GetComponentOf<HitMarkTimeComponent>().Time = Time::Now() - Pause;
    weapon.Entity->AddComponentIfAbsent<HitMarkSourceMarker>();
  }

  void TryShow(ImpactEvent&, HudNodes::OwnVehicle&, SourceNode& source, OfSameVehicle<DistanceNode> shooter,
               All<AreaNode> area, All<HudNodes::BattleCamera> camera) {
    if (!CanShow(source, *shooter->Its)) return;
    const auto placement = PlacementFor(source, *area->Its, *camera->View->Camera);
    if (!placement) return;
    source.LastMark->Time = Time::Now();
    auto view = Object::Instantiate(area->Its->MarkPrefab, area->Its->Canvas);
    IEntity& mark = CreateEntity("HitMark");
    mark.JoinGroup<VehicleGroupComponent>(source.Vehicle->Key);
    view->Init(mark, *placement);
  }

  void UpdateMarks(LateFrameEvent&, MarkNode& mark, All<AreaNode> area, All<HudNodes::BattleCamera> camera) {
    const auto placement = ComputePlacement(mark.Its->Placement().WorldPoint, *area->Its, *camera->View->Camera);
    if (placement) mark.Its->Place(*placement);
  }
  void Detach(ComponentRemovedEvent&, SourceNode&, OfSameVehicle<NodeList<MarkNode>> marks) {
    for (MarkNode& mark : marks) mark.Entity->RemoveComponentOf<VehicleGroupComponent>();
  }
  void DestroyMark(HitMarkEndedEvent&, MarkNode& mark) { Object::Destroy(mark.Its->GetGameObject()); }

 private:
  static constexpr float Pause = 0.5f;      // seconds between two marks for the same shooter
  static constexpr float MinDistance = 50;  // in metres; nearer shooters get no mark

  static bool CanShow(const SourceNode& source, const DistanceCheck& distance) {
    return Time::Now() - source.LastMark->Time >= Pause && !distance.IsWithin(MinDistance);
  }
  static std::optional<HitMarkPlacement> PlacementFor(const SourceNode& source, const HitIndicatorArea& area,
                                                      const Camera& camera) {
    return ComputePlacement(source.Turret->GameObject->GetTransform()->Position(), area, camera);
  }

  static std::optional<HitMarkPlacement> ComputePlacement(const Vector3& point, const HitIndicatorArea& area,
                                                          const Camera& camera) {
    const auto [seen, isBehind] = ViewportPointInFront(camera, point);
    Vector2 inwards{0.5f - seen.X, 0.5f - seen.Y};
    if (area.FrontBack) inwards.Y = isBehind ? std::abs(inwards.Y) : -std::abs(inwards.Y);
    const auto edge = EdgePoint(area, inwards);
    if (!edge) return {};
    const Vector2 size{area.Canvas->Rect().Width, area.Canvas->Rect().Height}, place = CanvasPoint(*edge, size);
    return HitMarkPlacement{point, *edge, Vector3{-place.X, -place.Y, 0}.Normalized(), place, size, place.Magnitude()};
  }
  /// Returns the position on the screen, and whether the point is behind the camera. Such a point is moved in front of
  /// the camera.
  static std::pair<Vector3, bool> ViewportPointInFront(const Camera& camera, const Vector3& point) {
    const Vector3 forward = camera.GetTransform()->Forward();
    const float depth = Vector3::Dot(forward, point - camera.GetTransform()->Position());
    return {camera.WorldToViewportPoint(depth <= 0 ? point - forward * (1.01f * depth) : point), depth <= 0};
  }
  static std::optional<Vector2> EdgePoint(const HitIndicatorArea& area, Vector2 inwards) {
    constexpr float reach = 10;
    const Transform& space = *area.Shape->GetTransform();
    const Vector3 direction = space.TransformVector({inwards.X, inwards.Y, 0}).Normalized();
    RaycastHit hit;
    if (!area.Shape->Raycast({space.TransformPoint({0.5f, 0.5f, 0.5f}) - direction * reach, direction}, hit, reach))
      return {};
    const Vector3 local = space.InverseTransformPoint(hit.Point);
    return Vector2{local.X, local.Y};
  }
  static Vector2 CanvasPoint(Vector2 point, Vector2 size) {
    return {size.X * (point.X - 0.5f), size.Y * (point.Y - 0.5f)};
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, HitIndicatorSystem);

Ref<HitMarkView> HitMarkPrefab() {
  return GameObject::Prefab("HitMark",
                            [](GameObject& object) {
                              object.SetActive(false);
                              auto view = object.AddComponent<HitMarkView>();
                              // Narrow, because the edge of the area would cut a wide strip at an angle.
                              view->MinWidth = 12;
                              view->MinLength = 72;
                              view->WidthFraction = view->LengthFraction = 0;
                              view->Binding = object.AddComponent<EntityBehaviour>();
                              view->Head = object.AddComponent<RectTransform>();
                              view->Graphic = Ui::Add<Image>(object, "Strip");
                              view->Graphic->RaycastTarget = false;
                              view->Graphic->SetColor(UiSurface::Foe);
                              view->Graphic->SetMaterial(New<Material>(Shader::Find(MarkShader)));
                              view->Tail = Ui::Place(*view->Graphic->GetGameObject(), {0.5f, 0.5f}, {0, 0}, {0, 0});
                              Controller clips;
                              clips.State("Fading", 1.5f)
                                  .Write(&HitMarkView::Alpha, 1, 0)
                                  .Write(&HitMarkView::Intensity, 1, 0.5f)
                                  .AtEnd(&HitMarkView::Finish);
                              object.AddComponent<Animator>()->Controller = clips;
                            })
      ->GetComponent<HitMarkView>();
}

void BuildHitIndicator(GameObject& screen) {
  Ui::Add<HitIndicatorArea>(screen, "HitMarks", [](HitIndicatorArea& area) {
    area.MarkPrefab = HitMarkPrefab();
    area.Canvas = Ui::Place(*area.GetGameObject(), {0.5f, 0.5f}, {0, 28}, {480, 232});
    area.GetGameObject()->AddComponent<Mask>();  // hides the start of each strip, which is outside the area
    area.GetGameObject()->Child("Shape", [&](GameObject& object) {
      object.Layer = LayerMask::NameToLayer("IgnoreRaycast");
      auto box = object.AddComponent<BoxCollider>();
      box->Center = {0.5f, 0.5f, 0.5f};
      box->IsTrigger = true;
      area.Shape = box;
    });
    Ui::OwnEntity(*area.GetGameObject());
  });
}
const bool isPart = HudCanvases::OnScreen(&BuildHitIndicator, 20);

}  // namespace
}  // namespace game
