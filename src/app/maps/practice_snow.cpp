/*
 * Lays snow over the practice map and keeps flakes falling wherever the camera looks.
 * BuildPracticeSnow runs once and hangs everything under one object: a translucent ground sheet, a
 * slab on top of each wall, and a particle system. From then on only Snowfall works, emitting
 * flakes by hand each frame into the particle system that stands on the same object.
 */
#include "app/maps/practice_snow.h"

#include "app/maps/practice_map.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/shader.h"
#include "render/decals/decal_prefabs.h"

namespace game {
namespace {

const std::string SnowShader = Shader::Define({.Name = "Snow", .Queue = 2015});  // drawn over the road

/// Lets snow fall in front of the camera.
class Snowfall : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Update() override {
    // Flakes start in a box 28 metres wide and deep, 3.5 to 7 metres above a point 14 metres ahead
    // of the camera.
    constexpr float perSecond = 90, reach = 14, height = 7;  // flakes; metres; metres
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const Vector3 middle = camera->GetTransform()->Position() + camera->GetTransform()->Forward() * reach;
    // The fraction left in due carries over, so the rate does not depend on the frame rate: at 60
    // frames per second each adds 1.5, which gives one flake, then two. Without a camera nothing
    // accumulates, so no burst follows.
    for (due += Time::DeltaTime() * perSecond; due >= 1; --due) {
      const Vector3 way(Random::Range(-reach, reach), Random::Range(height / 2, height), Random::Range(-reach, reach));
      GetComponent<ParticleSystem>()->Emit(
          {.Position = middle + way,
           .Velocity = Vector3(Random::Range(0.2f, 1.0f), -2, Random::Range(-0.4f, 0.4f)),
           .StartSize = Random::Range(0.05f, 0.1f)},
          1);
    }
  }

 private:
  float due = 0;  // flakes to emit
};

void AddCover(GameObject& snow) {
  constexpr float half = 100;
  const Ref<Mesh> sheet = New<Mesh>();
  sheet->SetVertices({{-half, 0, -half}, {-half, 0, half}, {half, 0, half}, {half, 0, -half}});
  sheet->SetTriangles({0, 1, 2, 0, 2, 3});
  snow.Child("Ground", [&](GameObject& ground) {
    ground.AddComponent<MeshFilter>()->SetSharedMesh(sheet);
    const Ref<Material> white = New<Material>(Shader::Find(SnowShader));
    white->SetColor({0.68f, 0.76f, 0.86f, 0.85f});  // darker than the crosshair, which is white
    ground.AddComponent<MeshRenderer>()->SetSharedMaterial(white);
  });
}

}  // namespace

void BuildPracticeSnow(GameObject& snow) {
  AddCover(snow);
  for (const auto& [x, z, width, depth] : PracticeWalls::All) {
    constexpr float thickness = 0.15f;
    snow.Child("Wall", [&](GameObject& wall) {
      // The slab's middle lies 0.075 above the wall's top, half its thickness, so that it rests on
      // the wall.
      wall.GetTransform()->SetLocalPosition({x, PracticeWalls::Height + thickness / 2, z});
      DecalPrefabs::AddBoxLook(wall, {width + 0.06f, thickness, depth + 0.06f}, DecalPrefabs::Stone)
          ->SharedMaterial()
          ->SetColor({0.8f, 0.87f, 0.95f});
    });
  }
  snow.Child("Flakes", [](GameObject& flakes) {
    const Ref<ParticleSystem> particles = flakes.AddComponent<ParticleSystem>();
    // Snowfall computes positions in world coordinates.
    particles->Main.SimulationSpace = SimulationSpace::World;
    particles->Main.StartLifetime = 5;
    particles->Emission.Enabled = false;
    flakes.AddComponent<Snowfall>();
  });
}

}  // namespace game
