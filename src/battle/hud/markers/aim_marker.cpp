/*
 * Gives the weapons of the player's own vehicle an aim marker on the canvas and moves it in every
 * late frame to where the barrel points. Adding AimMarkerComponent leads to Create, which makes
 * the instance and then sets AimMarkerMadeMarker, the mark that the showing and placing handlers
 * require. DistanceAimMarker and ReadinessAimMarker select which placing handler runs, and the
 * second system exchanges them as the player enters or leaves the sight. The functions at the end
 * build the prefab and its canvas object.
 */
#include "battle/hud/markers/aim_marker.h"

#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/gun_elevation.h"
#include "battle/weapons/sight.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"
#include "platform/graphics/camera.h"
#include "platform/ui/graphic.h"
#include "platform/ui/image.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {

REGISTER(AimMarkerColor);

// Falls linearly from NearScale to FarScale between the two distances. With scale 2 up to 50 and
// scale 1 from 150 on, a distance of 100 gives (1 - 50 / 100) * (2 - 1) + 1 = 1.5. If both
// distances are equal, the first two cases catch every distance, so the division by their
// difference is not reached.
float DistanceScaler::Evaluate(float distance, bool forceNear) const {
  if (forceNear || distance <= NearDistance) return NearScale;
  if (distance > FarDistance) return FarScale;
  return (1 - (distance - NearDistance) / (FarDistance - NearDistance)) * (NearScale - FarScale) + FarScale;
}

Vector3 DistanceScaler::ScaleFor(float distance, bool forceNear) const {
  const float scale = Evaluate(distance, forceNear);
  return {scale, scale, 1};
}

namespace {

struct WeaponNode : Node {
  Has<MuzzlePoints> Muzzles;
  Has<SceneObjectComponent> Turret;

  BarrelPose Pose() const { return {*Muzzles, *Turret}; }
  Vector3 ShotDirection() const { return GunElevationState::DirectionOf(*Entity, Pose()); }
};

class AimMarkerSystem : public EntityLookup {
 public:
  using CanvasNode = NodeWith<AimMarkerCanvas>;
  struct MarkerNode : WeaponNode {
    Has<AimMarkerComponent> Marker;
    Has<AimMarkerColor> Colour;
  };
  // A weapon whose marker instance exists. Create sets the mark last, so handlers on this node can
  // use the references it filled.
  struct MadeNode : MarkerNode {
    Has<AimMarkerMadeMarker> IsMade;
  };
  struct ReadinessNode : MadeNode {
    Has<ReadinessAimMarker> Mode;
    Has<ShotCooldown> Cooldown;
    Has<ShotCooldownSettings> Reload;
  };
  struct DistanceNode : MadeNode {
    Has<DistanceAimMarker> Mode;
    Has<AimPointComponent> Aim;
    Has<AimDirectionComponent> Direction;
  };

  // The late handlers depend on the others having answered the same event first. Reveal raises the
  // alpha that Show has set to 0, and PlaceAtAim reads the direction that FollowAim has just
  // written for this frame.
  AimMarkerSystem() {
    OnArrival<&AimMarkerSystem::Equip>(*this);
    On<&AimMarkerSystem::EquipNew>();
    On<&AimMarkerSystem::EndWithDisplay>();
    On<&AimMarkerSystem::Create>();
    On<&AimMarkerSystem::Destroy>();
    On<&AimMarkerSystem::Show>();
    On<&AimMarkerSystem::ShowNew>();
    OnLate<&AimMarkerSystem::Reveal>();
    On<&AimMarkerSystem::Hide>();
    On<&AimMarkerSystem::FollowAim>();
    OnLate<&AimMarkerSystem::PlaceAtMuzzle>();
    OnLate<&AimMarkerSystem::PlaceAtAim>();
  }

  // Covers weapons that exist when the vehicle or the canvas arrives, while EquipNew covers a
  // weapon added afterwards. If both reach the same weapon, AddMarker stops at the second call.
  void Equip(EcsEvent&, HudNodes::OwnVehicle&, Each<OfSameVehicle<WeaponNode>> weapon, All<CanvasNode> canvas) {
    AddMarker(*weapon->Entity, *canvas->Its);
  }
  void EquipNew(ComponentAddedEvent&, WeaponNode& weapon, OfSameVehicle<HudNodes::OwnVehicle>, All<CanvasNode> canvas) {
    AddMarker(*weapon.Entity, *canvas->Its);
  }

  /// Removes the aim markers together with the battle display, because weapons can outlive the display.
  void EndWithDisplay(ComponentRemovedEvent&, CanvasNode&, Each<All<NodeWith<AimMarkerComponent>>> weapon) {
    weapon->Entity->RemoveComponentOf<AimMarkerComponent>();
  }

  void Create(ComponentAddedEvent&, MarkerNode& weapon, All<CanvasNode> canvas) {
    AimMarkerComponent& marker = *weapon.Marker;
    auto area = canvas->Its->GetComponent<RectTransform>();
    marker.Instance = Object::Instantiate(marker.Prefab, area);
    marker.Instance->GetTransform()->SetAsFirstSibling();
    marker.Animator = marker.Instance->GetComponent<Animator>();
    marker.Pointer =
        marker.Instance->GetTransform()->Find(AimMarkerComponent::PointerPath)->GetComponent<RectTransform>();
    // The argument true includes inactive objects. The prefab is inactive, so its fresh instance
    // is too, and the search would otherwise find nothing.
    marker.ScaledElement = At(marker.Instance->GetComponentsInChildren<DistanceScaler>(true), 0);
    marker.ScaledElement->Target = marker.ScaledElement->GetComponent<RectTransform>();
    marker.CanvasGroup = marker.Instance->GetComponent<CanvasGroup>();
    // A copy of the material lets this marker take its own colour without changing the material of
    // the prefab. The loop below gives the copy to all graphics of the pointer.
    marker.Material = Object::Instantiate(marker.ScaledElement->GetComponent<Graphic>()->Material());
    marker.Material->SetColor(weapon.Colour->Color);
    for (const auto& line : marker.Pointer->GetComponentsInChildren<Graphic>(true)) line->SetMaterial(marker.Material);
    // Must stay last: the new mark triggers ShowNew, which uses the instance, the animator and the
    // canvas group set above.
    weapon.Entity->AddComponentIfAbsent<AimMarkerMadeMarker>();
  }
  // The mark has to go with the instance. If it stayed, a later Create would add nothing, and
  // ShowNew would not run for the new instance.
  void Destroy(ComponentRemovedEvent&, MarkerNode& weapon) {
    weapon.Marker->Material = nullptr;
    Object::Destroy(weapon.Marker->Instance);
    weapon.Entity->RemoveComponentIfPresent<AimMarkerMadeMarker>();
  }

  void Show(ComponentAddedEvent&, HudNodes::DrivingVehicle&, Each<OfSameVehicle<MadeNode>> weapon) { Open(*weapon); }
  void Reveal(ComponentAddedEvent&, HudNodes::DrivingVehicle&, Each<OfSameVehicle<MadeNode>> weapon) {
    SetAlpha(*weapon, 1);
  }
  // Handles a marker made while the vehicle is already being driven, when Show and Reveal have had
  // their event before.
  void ShowNew(ComponentAddedEvent&, MadeNode& weapon, OfSameVehicle<HudNodes::DrivingVehicle>) {
    Open(weapon);
    SetAlpha(weapon, 1);
  }
  void Hide(ComponentRemovedEvent&, HudNodes::DrivingVehicle&, Each<OfSameVehicle<MadeNode>> weapon) {
    if (!weapon->Marker->Instance) return;
    weapon->Marker->ScaledElement->ResetScale();
    weapon->Marker->Instance->SetActive(false);
  }

  void FollowAim(LateFrameEvent&, DistanceNode& weapon) {
    const bool isSighting = weapon.Entity->HasComponentOf<SightHoldingMarker>();
    const auto* sight = isSighting ? weapon.Entity->TryGetComponentOf<SightState>() : nullptr;
    // Outside the sight, or without a SightState, the direction comes from the elevation of the
    // gun.
    weapon.Direction->Direction = sight ? sight->AimDirection : weapon.ShotDirection();
  }
  void PlaceAtMuzzle(LateFrameEvent&, ReadinessNode& weapon, All<CanvasNode> canvas) {
    const float reload = weapon.Reload->Seconds;
    // The marker grows opaque as the cooldown runs down: with a reload of 4 seconds and a cooldown
    // of 1, the alpha is (4 - 1) / 4 = 0.75. A reload of 0 gives full alpha and avoids a division
    // by zero.
    SetAlpha(weapon, reload > 0 ? Mathf::Clamp01((reload - weapon.Cooldown->Value) / reload) : 1);
    Place(weapon, weapon.ShotDirection(), *canvas->Its);
  }
  void PlaceAtAim(LateFrameEvent&, DistanceNode& weapon, All<CanvasNode> canvas) {
    Place(weapon, weapon.Direction->Direction, *canvas->Its);
    const float distance = Vector3::Distance(weapon.Pose().AxisPoint(), weapon.Aim->Point);
    weapon.Marker->ScaledElement->Apply(distance, weapon.Aim->HasNoTarget);
  }

 private:
  // AimMarkerComponent comes last because it completes MarkerNode and so leads to Create, which
  // needs the colour to be there. Weapons start in the distance mode; those with
  // ShotCooldownSettings are switched to readiness unless the player is using the sight.
  static void AddMarker(IEntity& weapon, const AimMarkerCanvas& canvas) {
    if (weapon.HasComponentOf<AimMarkerComponent>()) return;
    weapon.AddComponentIfAbsent<AimPointComponent>();
    weapon.AddComponentIfAbsent<AimDirectionComponent>();
    weapon.AddComponentIfAbsent<AimMarkerColor>();
    weapon.AddComponentIfAbsent<DistanceAimMarker>();
    weapon.AddComponentOf<AimMarkerComponent>([&](auto& marker) { marker.Prefab = canvas.MarkerPrefab; });
  }
  static void SetAlpha(const MadeNode& weapon, float alpha) { weapon.Marker->CanvasGroup->Alpha = alpha; }
  static void Open(const MadeNode& weapon) {
    SetAlpha(weapon, 0);
    weapon.Marker->Instance->SetActive(true);
    const auto* reload = weapon.Entity->TryGetComponentOf<ShotCooldownSettings>();
    // This parameter sets the speed of the "Shown" state. Without cooldown settings it is 0, so
    // the pointer keeps its normal size.
    weapon.Marker->Animator->SetFloat(AimMarkerComponent::ReloadParameter, reload ? reload->Seconds : 0);
  }
  // Starts at the gun's axis and goes along the direction by the muzzle's local Z, which gives the
  // end of the barrel. From an axis point of (0, 2, 0), a direction of (0, 0, 1) and a Z of 3 lead
  // to (0, 2, 3).
  static void Place(const MadeNode& weapon, const Vector3& direction, const AimMarkerCanvas& canvas) {
    const Transform& muzzle = *weapon.Muzzles->Current();
    Vector3 end = weapon.Pose().AxisPoint() + direction * muzzle.LocalPosition().Z;
    // In the sight, the barrel is invisible.
    const bool isSighting = weapon.Entity->HasComponentOf<SightHoldingMarker>();
    // Shifts the point from the current muzzle to the one that is seen, so that the marker fits
    // the visible barrel.
    if (!isSighting) end += weapon.Muzzles->CurrentSeen()->Position() - muzzle.Position();
    const Vector3 seen = Camera::Main()->WorldToScreenPoint(end);
    weapon.Marker->Pointer->GetGameObject()->SetActive(seen.Z > 0);  // hidden while the camera looks the other way
    // Read in every frame, because the canvas changes with the size of the window.
    const Vector2 canvasSize = canvas.GetComponent<RectTransform>()->Rect().Size();
    const Vector2 point = ScreenEdge::ScreenToCanvas({seen.X, seen.Y}, canvasSize);
    weapon.Marker->Pointer->SetLocalPosition({point.X, point.Y, 0});
    if (canvas.Companion) canvas.Companion->SetLocalPosition({point.X, point.Y, 0});
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, AimMarkerSystem);

/// Lets the marker show the distance while the player uses the sight, and the reload otherwise.
class MarkerModeSwitchSystem : public EntityLookup {
 public:
  // Weapons without ShotCooldownSettings do not match, so they stay in the distance mode that
  // AddMarker gave them.
  struct ReloadingNode : Node {
    Has<AimMarkerComponent> Marker;
    Has<ShotCooldownSettings> Reloads;
  };
  struct SightingNode : ReloadingNode {
    Has<SightHoldingMarker> IsSighting;
  };

  MarkerModeSwitchSystem() {
    On<&MarkerModeSwitchSystem::ShowDistance>();
    On<&MarkerModeSwitchSystem::ShowReadiness>();
    On<&MarkerModeSwitchSystem::ShowReadinessOfNew>();
  }

  // The old mode goes before the new one comes, because a weapon with both would be placed by two
  // handlers. Alpha returns to 1 since PlaceAtMuzzle no longer updates it and it would stay at the
  // value of a half-finished reload. The group is still null if Create has not run yet.
  void ShowDistance(ComponentAddedEvent&, SightingNode& weapon) {
    weapon.Entity->RemoveComponentIfPresent<ReadinessAimMarker>();
    weapon.Entity->AddComponentIfAbsent<DistanceAimMarker>();
    if (weapon.Marker->CanvasGroup) weapon.Marker->CanvasGroup->Alpha = 1;
  }
  void ShowReadiness(ComponentRemovedEvent&, SightingNode& weapon) { ShowReloading(weapon); }
  void ShowReadinessOfNew(ComponentAddedEvent&, ReloadingNode& weapon) {
    if (!weapon.Entity->HasComponentOf<SightHoldingMarker>()) ShowReloading(weapon);
  }

 private:
  static void ShowReloading(ReloadingNode& weapon) {
    weapon.Entity->RemoveComponentIfPresent<DistanceAimMarker>();
    weapon.Entity->AddComponentIfAbsent<ReadinessAimMarker>();
    // The readiness mode does not scale the ring, so the size left by the last distance has to be
    // undone here.
    if (weapon.Marker->Instance) weapon.Marker->ScaledElement->ResetScale();
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, MarkerModeSwitchSystem);

/// Enlarges the pointer for a moment, to draw attention to it when the player gets a vehicle.
Controller AimClips() {
  // The scale is 1 + sin(t * pi): 1 at the start, 2 at t = 0.5 and 1 again at the end.
  Controller clips;
  clips.State("Shown", 1).SpeedBy(AimMarkerComponent::ReloadParameter).Write([](GameObject& marker, float t) {
    marker.GetTransform()
        ->Find(AimMarkerComponent::PointerPath)
        ->SetLocalScale(Vector3::One * (1 + std::sin(t * Mathf::Pi)));
  });
  return clips;
}

Ref<GameObject> AimMarkerPrefab() {
  return GameObject::Prefab("AimMarker", [](GameObject& object) {
    // Instances start inactive and are switched on by Open.
    object.SetActive(false);
    Ui::Fill(object);
    object.AddComponent<CanvasGroup>()->BlocksRaycasts = false;
    object.AddComponent<Animator>()->Controller = AimClips();
    Ui::Child(object, AimMarkerComponent::PointerPath, [](GameObject& pointer) {
      Ui::Place(pointer, {0.5f, 0.5f}, {0, 0}, {8, 8});
      const Ref<Image> ring = Ui::Picture(pointer, "Ring");
      // The image itself is invisible and the frame below draws the ring. It is still needed,
      // because Create takes the material from the Graphic beside the DistanceScaler.
      ring->SetColor(Color::Clear);
      Ui::Place(*ring->GetGameObject(), {0.5f, 0.5f}, {0, 0}, {2, 2});  // around the dot
      ring->GetGameObject()->AddComponent<DistanceScaler>();
      // At the largest scale, the frame is 2 units thick.
      UiSurface::Frame(*ring->GetGameObject(), Color::White, 0.25f);
      // White lines need a dark edge to be visible on snow.
      constexpr Color edge(0, 0, 0, 0.5f);
      Ui::Child(*ring->GetGameObject(), "Edge", [&](GameObject& around) {
        // Reaches (2.25 - 2) / 2 = 0.125 beyond the ring on each side, which is the thickness of
        // its frame. As a child of the ring, it scales along.
        Ui::Place(around, {0.5f, 0.5f}, {0, 0}, {2.25f, 2.25f});
        UiSurface::Frame(around, edge, 0.125f);
      });
      // The dark picture is created first, so the white one lies on top. It is 2 units larger both
      // ways: a line of 12 by 2 gets an edge of 14 by 4, which shows 1 unit all round.
      const auto line = [&](std::string_view name, Vector2 place, Vector2 size) {
        const Ref<Image> around = Ui::Picture(pointer, std::string(name) + "Edge");
        around->SetColor(edge);
        Ui::Place(*around->GetGameObject(), {0.5f, 0.5f}, place, size + Vector2(2, 2));
        Ui::Place(*Ui::Picture(pointer, name)->GetGameObject(), {0.5f, 0.5f}, place, size);
      };
      // Centred at 14 with a length of 12, each line runs from 8 to 20 units from the middle and
      // leaves a gap around the dot.
      line("Left", {-14, 0}, {12, 2});
      line("Right", {14, 0}, {12, 2});
      line("Upper", {0, 14}, {2, 12});
      line("Lower", {0, -14}, {2, 12});
      line("Dot", {0, 0}, {2, 2});
    });
  });
}

void BuildAimMarker(GameObject& screen) {
  Ui::Child(screen, "Aim", [](GameObject& object) {
    object.AddComponent<AimMarkerCanvas>()->MarkerPrefab = AimMarkerPrefab();
    Ui::OwnEntity(object);
  });
}
const bool isPart = HudCanvases::OnScreen(&BuildAimMarker, 30);

}  // namespace
}  // namespace game
