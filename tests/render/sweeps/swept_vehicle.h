/*
 * Extends the map systems fixture with a vehicle entity and, on request, a turret as a second
 * entity of the same group. The constructor gives the vehicle its group, shaders and renderer. A
 * test then adds a kit and the part as needed, and the installed sweep systems find both through
 * their components.
 */
#pragma once

#include <gmock/gmock.h>

#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "platform/runtime/runtime.h"
#include "render/scenery/map_systems.h"
#include "render/sweeps/vehicle_sweeps.h"

namespace test {

using namespace game;

/// A vehicle with two parts.
class VehicleSweepsTest : public MapSystems {
 protected:
  VehicleSweepsTest() {
    // The group is identified by the vehicle's id. Parts receive the same object, which is what
    // ties them to this vehicle.
    group = std::make_shared<VehicleGroupComponent>(vehicle.Id());
    vehicle.AddComponent(group);
    Ref<SweepShaders> shaders = GameObject::Create("Hull")->AddComponent<SweepShaders>();
    shaders->Enemy = glow;
    vehicle.AddComponent(shaders);
    vehicle.AddComponentOf<PartRendererComponent>([&](auto& look) { look.Renderer = NewRenderer(); });
  }
  // Gives each renderer a material of its own, so a change to one part's material does not show on
  // another.
  Ref<Renderer> NewRenderer() {
    Ref<Renderer> renderer = GameObject::Create("Part")->AddComponent<MeshRenderer>();
    renderer->SetMaterial(New<Material>(Shader::Find(Shader::Define({.Name = "Paint"}))));
    return renderer;
  }
  // Fills in the sweep and the builder before the kit is added to the vehicle, so that a system
  // reacting to the kit finds it complete. All kits use the same sweep.
  template <class Kit>
  void AddKit() {
    Ref<Kit> kit = sweep->GetGameObject()->AddComponent<Kit>();
    kit->Sweep = sweep;
    kit->Builder = sweep->GetGameObject()->AddComponent<SweepBuilder>();
    vehicle.AddComponent(kit);
  }
  // Uses the one turret of the fixture, so a second call would create another entity around the
  // same renderer.
  void AddPart() {
    IEntity& part = Entity();
    part.AddComponent(group);
    part.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = turret->GetGameObject(); });
    part.AddComponentOf<PartRendererComponent>([&](auto& look) { look.Renderer = turret; });
    part.AddComponent(turret->GetGameObject()->AddComponent<SweptPartComponent>());
  }

  // The base class has already started the engine when this entity is created. The constructor
  // body then relies on the members below as well.
  IEntity& vehicle = Entity();
  std::shared_ptr<VehicleGroupComponent> group;
  Ref<Shader> glow = Shader::Find(Shader::Define({.Name = "Glow"}));
  Ref<Renderer> turret = NewRenderer();
  Ref<MaterialSweep> sweep = GameObject::Create("Sweep")->AddComponent<MaterialSweep>();
};

}  // namespace test
