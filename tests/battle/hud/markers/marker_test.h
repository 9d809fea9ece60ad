/*
 * Provides tests with vehicles in front of the camera, a local player on side 1 and ways to read
 * the resulting views. Vehicle builds an entity with hull, player and side, Shooter uses it for
 * hits on the player's own vehicle, and Followers and Marks collect the views from the two
 * canvases.
 */
#pragma once

#include <gtest/gtest.h>

#include "battle/camera/distance_check.h"
#include "battle/hud/hud_test.h"
#include "battle/hud/markers/hit_indicator.h"
#include "battle/hud/markers/screen_follower.h"
#include "battle/teams/relation_marker.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/hits/impact_event.h"
#include "framework/entity.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"
#include "platform/machine/screen.h"
#include "platform/physics/collider.h"

namespace game {

/// Vehicles in front of the camera, with their markers on the display.
class Markers : public HudTest {
 protected:
  // The members settings and own exist already, since they are initialized before this body. The
  // local player is on side 1, which makes side 2 the enemy.
  Markers() { Player("Me", 1).AddComponentOf<LocalPlayerComponent>(); }

  IEntity& Vehicle(std::uint8_t team, Vector3 position, const char* name = "Ann") {
    auto hull = GameObject::Create("Hull");
    hull->GetTransform()->SetPosition(position);
    IEntity& vehicle = Entity<RigidbodyComponent, HealthComponent, HealthRangeComponent>();
    vehicle.GetComponentOf<HealthComponent>().Value = vehicle.GetComponentOf<HealthRangeComponent>().Value = 1000;
    vehicle.AddOwnGroup<VehicleGroupComponent>();
    // Each call creates a new player, so two vehicles with the same name still belong to different
    // players.
    vehicle.JoinGroup<PlayerGroupComponent>(Player(name, team));
    vehicle.JoinGroup<TeamGroupComponent>(team);
    vehicle.AddComponentOf<TeamComponent>([&](auto& side) { side.Team = team; });
    vehicle.AddComponentOf<RelationMarkerComponent>([&](auto& relation) { relation.Kind = team; });
    vehicle.AddComponentOf<SceneObjectComponent>().GameObject = hull;
    vehicle.AddComponentOf<BodyCollidersComponent>().BoundsCollider = hull->AddComponent<BoxCollider>();
    vehicle.AddComponent(hull->AddComponent<DistanceCheck>());
    vehicle.GetComponentOf<DistanceCheck>().Target = View->GetTransform();
    vehicle.GetComponentOf<DistanceCheck>().Enabled = true;
    // Added last, when hull, health, side and distance check are in place.
    vehicle.AddComponentOf<PartsShownMarker>();
    return vehicle;
  }
  static void MoveVehicle(IEntity& vehicle, Vector3 position) {
    vehicle.GetComponentOf<SceneObjectComponent>().GameObject->GetTransform()->SetPosition(position);
  }
  std::vector<Ref<ScreenFollower>> Followers() const { return InWorld->GetComponentsInChildren<ScreenFollower>(); }
  std::vector<Ref<HitMarkView>> Marks() const { return Display->GetComponentsInChildren<HitMarkView>(); }

  /// Returns a function that hits the player's vehicle with a shot from this position.
  std::function<void()> Shooter(Vector3 position) {
    IEntity& vehicle = Vehicle(2, position);
    IEntity& weapon = Entity<WeaponKindComponent>();
    weapon.JoinGroup<VehicleGroupComponent>(vehicle);
    // The weapon shares the shooter's scene component, so both have the position of the same hull.
    weapon.AddComponent(vehicle.ShareComponentOf<SceneObjectComponent>());
    // The function refers to the fixture and to the weapon's entity, so it may be called only
    // while both exist.
    return [this, &weapon] {
      ImpactEvent impact;
      World().NewEvent(impact).Attach(own).Attach(weapon).Schedule();
    };
  }

  HudDisplaySettings& settings = Entity().AddComponentOf<HudDisplaySettings>();
  IEntity& own = OwnVehicle();
};

}  // namespace game
