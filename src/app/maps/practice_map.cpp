#include "app/maps/practice_map.h"

#include <algorithm>

#include "app/maps/practice_scenery.h"
#include "app/maps/practice_snow.h"
#include "app/prefabs/battle_object_prefabs.h"
#include "audio/surroundings/map_sounds.h"
#include "battle/weapons/projectiles/ballistic_launcher.h"
#include "battle/world/effects/surface_effects.h"
#include "framework/scene/entity_behaviour.h"
#include "fx/vehicle_model/world/revealed_vehicles.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/light.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/physics/collider.h"
#include "render/decals/decal_prefabs.h"
#include "render/lighting/map_lighting.h"
#include "render/scenery/high_quality_sky.h"
#include "render/shadows/shadow_atlas.h"
#include "services/math/game_layers.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

/// Adds a box for vehicles to drive on or bump into. A second collider stops shots and receives their decals.
Ref<GameObject> AddSurface(GameObject& map, const char* name, const Vector3& centre, const Vector3& size,
                           DecalPrefabs::SurfaceKind kind = DecalPrefabs::Stone) {
  return map.Child(name, [&](GameObject& surface) {
    surface.GetTransform()->SetLocalPosition(centre);
    surface.IsStatic = true;
    surface.Layer = ObjectLayers::Ground;
    surface.AddComponent<BoxCollider>()->Size = size;
    surface.Child("Shot at", [&](GameObject& stop) { DecalPrefabs::AddSceneryBox(stop, size, kind); });
  });
}

/// Adds a wall at the border of the map. It is high enough to stop vehicles and to leave no place for a shield on its
/// top. The visible part, which also stops shots, is low, so that sea and hills can be seen.
Ref<GameObject> AddBorder(GameObject& map, const Vector3& centre, const Vector3& size) {
  constexpr float visibleTop = 1.2f;
  return map.Child("Border", [&](GameObject& border) {
    border.GetTransform()->SetLocalPosition(centre);
    border.IsStatic = true;
    border.Layer = ObjectLayers::Ground;
    border.AddComponent<BoxCollider>()->Size = size;
    const float bottom = centre.Y - size.Y / 2;
    border.Child("Shot at", [&](GameObject& stop) {
      stop.GetTransform()->SetLocalPosition({0, (visibleTop + bottom) / 2 - centre.Y, 0});
      DecalPrefabs::AddSceneryBox(stop, {size.X, visibleTop - bottom, size.Z}, DecalPrefabs::Stone);
    });
    border.Child("Above", [&](GameObject& air) {  // stops jumping vehicles, but neither the camera nor shots
      constexpr float height = 20;
      air.Layer = ObjectLayers::LostTurrets;
      air.GetTransform()->SetLocalPosition({0, (size.Y + height) / 2, 0});
      air.AddComponent<BoxCollider>()->Size = {size.X, height, size.Z};
    });
  });
}

/// Adds a marked place on the ground that throws vehicles over a wall. Its arrows point in the direction of the flight.
void AddLaunchPad(GameObject& map, const Vector3& place, const Vector3& landing) {
  constexpr float width = 4.4f, thickness = 0.04f;  // metres; thin, because it has no solid collider
  map.Child("LaunchPad", [&](GameObject& pad) {
    pad.GetTransform()->SetLocalPosition(place);
    pad.GetTransform()->SetLocalRotation(Quaternion::LookRotation(landing - place));
    pad.Layer = ObjectLayers::Triggers;
    const Ref<BoxCollider> area = pad.AddComponent<BoxCollider>();
    area->Size = {width, 4, width};
    area->IsTrigger = true;
    const Ref<BallisticLauncher> launcher = pad.AddComponent<BallisticLauncher>();
    launcher->Target =
        pad.Child("Landing", [&](GameObject& end) { end.GetTransform()->SetPosition(landing); })->GetTransform();
    const auto addSheet = [&](const Vector3& centre, const Vector3& size, float turn, const Color& color) {
      pad.Child("Look", [&](GameObject& look) {
        look.GetTransform()->SetLocalPosition(centre);
        look.GetTransform()->SetLocalRotation(Quaternion::Euler(0, turn, 0));
        DecalPrefabs::AddBoxLook(look, size, DecalPrefabs::Stone)->SharedMaterial()->SetColor(color);
      });
    };
    addSheet({0, thickness / 2, 0}, {width, thickness, width}, 0, {0.2f, 0.22f, 0.24f});
    for (const float z : {-1.2f, 0.0f, 1.2f}) {
      for (const float side : {-1.0f, 1.0f})  // the two halves of an arrow
        addSheet({0.65f * side, 1.5f * thickness, z}, {0.35f, thickness, 2}, -45 * side, {0.95f, 0.66f, 0.23f});
    }
  });
}

Ref<SurfaceEffectVariant> AddDust(GameObject& surfaces, const char* name, int kind, const Color& color) {
  Ref<SurfaceEffectVariant> dust;
  surfaces.Child(name, [&](GameObject& object) {
    dust = object.AddComponent<SurfaceEffectVariant>();
    dust->Particles = object.AddComponent<ParticleSystem>();
    dust->Kind = kind;
    dust->MinSpeed = 2;
    dust->FullSpeed = 12;
    dust->RollRate = {4, 10};
    dust->Rate = {2, 4};
    dust->Lifetime = {0.5f, 1.2f};
    dust->Speed = {0.5f, 1.5f};
    dust->Size = {0.3f, 0.8f};
    dust->Rotation = {0, 360};
    dust->Colors = {color, color * 0.8f};
    dust->InheritVelocity = 0.1f;
    dust->LandingThreshold = 0.5f;
  });
  return dust;
}

/// Adds effects for wheels and shots. The ground throws up earth, and the walls are stone. Shots hit the child of the
/// ground, so the child has an entry of its own.
void AddSurfaceEffects(GameObject& map, const GameObject& ground, const std::vector<Ref<GameObject>>& walls,
                       bool isWinter) {
  map.Child("Surfaces", [&](GameObject& surfaces) {
    SurfaceEffectTable& table = *surfaces.AddComponent<SurfaceEffectTable>();
    const Color earth = isWinter ? Color(0.9f, 0.93f, 0.97f, 0.6f) : Color(0.45f, 0.38f, 0.28f, 0.6f);  // snow or earth
    table.SearchParents = 1;
    table.MinQualityLevel = -1;  // earth and stone sound different at each quality
    table.Default = AddDust(surfaces, "Earth", SurfaceEffectVariant::DefaultKind, earth);
    table.Entries.push_back(
        {ground.GetTransform()->GetChild(0), {{.Variant = AddDust(surfaces, "Hit earth", 1, earth)}}});
    Ref<SurfaceEffectVariant> stone = AddDust(surfaces, "Stone", 4, {0.6f, 0.6f, 0.6f, 0.4f});
    for (const Ref<GameObject>& wall : walls) table.Entries.push_back({wall->GetTransform(), {{.Variant = stone}}});
  });
}

const std::string SkyShader = Shader::Define({.Name = "Sky", .Queue = 1000});

Ref<Object> MakeSky(const AssetBundle::Source& source) {
  Ref<Material> sky = New<Material>(Shader::Find(SkyShader));
  sky->SetName(source.AssetPath);
  return sky;
}
const bool hasSky = (AssetBundle::RegisterMaker("Sky", MakeSky), true);

/// Adds the sun, the shadows, the snow and the sky. Lighting modes and quality settings change them.
void AddSky(GameObject& map) {
  Ref<GameObject> sun = map.Child(MapLighting::SunName, [](GameObject& object) {
    object.GetTransform()->SetLocalEulerAngles({50, -30, 0});
    object.AddComponent<Light>()->Shadows = LightShadows::Soft;
  });
  map.Child("Shadows", [&](GameObject& shadows) {
    shadows.AddComponent<EntityBehaviour>()->EnableScoped = true;
    ShadowAtlas::AddTo(shadows, sun->GetTransform());
  });
  map.Child(MapLighting::SnowName, [](GameObject& snow) {
    snow.AddComponent<LightingModeObject>();
    BuildPracticeSnow(snow);
  });
  map.Child("Sky", [](GameObject& sky) {
    sky.AddComponent<EntityBehaviour>()->EnableScoped = true;
    sky.AddComponent<HighQualitySky>()->Path = "Skies/Clear";
  });
}

/// Builds the map: level ground of 200 m x 200 m with a wall around it, and some walls to hide behind.
void BuildPracticeMap(MapLightingMode light) {
  GameObject::Create("SceneRoot", [=](GameObject& map) {
    map.AddComponent<MapOwnLight>()->Mode = light;
    map.AddComponent<EntityBehaviour>();
    map.AddComponent<TrackedObjectRoot>();
    const Ref<GameObject> ground = AddSurface(map, "Ground", {0, -5, 0}, {200, 10, 200}, DecalPrefabs::Earth);
    std::vector<Ref<GameObject>> walls;
    for (float side : {-1.0f, 1.0f}) {
      walls.push_back(AddBorder(map, {side * 101, -0.25f, 0}, {2, 8.5f, 204}));
      walls.push_back(AddBorder(map, {0, -0.25f, side * 101}, {204, 8.5f, 2}));
    }
    for (const auto& [x, z, width, depth] : PracticeWalls::All) {
      constexpr float height = PracticeWalls::Height;
      walls.push_back(AddSurface(map, "Wall", {x, height / 2, z}, {width, height, depth}));
    }
    for (const float side : {-1.0f, 1.0f}) AddLaunchPad(map, {44 * side, 0, -18 * side}, {44 * side, 0, 18 * side});
    const bool isWinter = light == MapLightingMode::Winter;
    AddSurfaceEffects(map, *ground, walls, isWinter);
    AddSky(map);
    MapSounds::Add(map, "OpenField",
                   {{"Seaside", {0, 10, -80}, {200, 40, 60}}, {"Seaside", {0, 10, 80}, {200, 40, 60}}});
    DressPracticeMap(map, ground, walls, isWinter);
    BattleObjectPrefabs::AddLibrary(map);
    const Ref<RevealColours> revealed = map.AddComponent<RevealColours>();
    revealed->Own = {UiSurface::Own.R, UiSurface::Own.G, UiSurface::Own.B, 0.12f};
    revealed->Other = {UiSurface::Foe.R, UiSurface::Foe.G, UiSurface::Foe.B, 0.35f};
    map.Child("Announcer", [](GameObject& announcer) {
      announcer.AddComponent<EntityBehaviour>()->EnableScoped = true;
      announcer.AddComponent<MapSceneAnnouncer>();
    });
  });
}

const bool isDefined =
    (SceneManager::Define("PracticeMap", [] { BuildPracticeMap(MapLightingMode::Own); }),
     SceneManager::Define("PracticeMapInWinter", [] { BuildPracticeMap(MapLightingMode::Winter); }),
     SceneManager::Define("PracticeMapAtNight", [] { BuildPracticeMap(MapLightingMode::Night); }), true);

}  // namespace

float PracticeWalls::RoomBefore(const Vector3& from, const Vector3& direction, float length) {
  const Ray way{{from.X, Height / 2, from.Z}, direction};
  for (const auto& wall : All) {
    float distance = 0;
    const Bounds bounds({wall.X, Height / 2, wall.Z}, {wall.Width, Height, wall.Depth});
    if (bounds.IntersectRay(way, distance)) length = std::min(length, distance);
  }
  for (float Vector3::* axis : {&Vector3::X, &Vector3::Z}) {
    const float step = direction.*axis;
    if (step != 0) length = std::min(length, (std::copysign(Border, step) - from.*axis) / step);
  }
  return std::max(length, 0.0f);
}

bool PracticeWalls::StandBetween(const Vector3& from, const Vector3& to) {
  const Vector3 way(to.X - from.X, 0, to.Z - from.Z);
  return RoomBefore(from, way.Normalized(), way.Magnitude()) < way.Magnitude();
}

}  // namespace game
