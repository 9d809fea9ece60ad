/*
 * Gives the model tests a battle world that runs the systems they choose, and short ways to build
 * parts, materials, shaders, sounds and other components. The constructor installs the systems and
 * registers the fixture as an event listener while the world is being built. A test then adds
 * parts or components, lets time pass with Run, and reads the results from the objects or from the
 * recorded event names.
 */
#pragma once

#include <gtest/gtest.h>

#include "audio/players/sound_player.h"
#include "framework/engine/entity_root.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "support/battle_world.h"
#include "support/chosen_systems.h"

namespace test {

using namespace game;

/// A battle with additional systems. Records the names of the watched events.
class ModelTest : public testing::Test, private IEventListener {
 protected:
  explicit ModelTest(const std::set<std::string>& systems)
      : world([&](IEngineService& engine) {
          InstallChosen(engine, systems);
          engine.AddEventListener(*this);
        }) {}

  /// Creates a part of a vehicle: an entity with a renderer, in the group of the vehicle or in a group of its own.
  IEntity& AddPart(const char* name, IEntity* vehicle = nullptr) {
    IEntity& part = world.Engine().CreateEntity(name);
    // A part that joins the hull's group can be reached by what is added to the hull; with null it
    // starts a group that others can join.
    vehicle ? part.JoinGroup<VehicleGroupComponent>(*vehicle) : part.AddOwnGroup<VehicleGroupComponent>();
    part.AddComponentOf<PartRendererComponent>([&](auto& look) { look.Renderer = NewRenderer(name); });
    return part;
  }
  static Ref<Renderer> NewRenderer(const char* name, int materials = 1) {
    Ref<Renderer> renderer = GameObject::Create(name)->AddComponent<MeshRenderer>();
    std::vector<Ref<Material>> list;
    for (int i = 0; i < materials; ++i) list.push_back(NewMaterial());
    renderer->SetMaterials(list);
    return renderer;
  }
  static Ref<Material> NewMaterial() { return New<Material>(NewShader("Plain")); }
  // The name is looked up first, so a second call gives the same shader and tests can compare
  // shaders by calling it again.
  static Ref<Shader> NewShader(const std::string& name) {
    if (Ref<Shader> known = Shader::Find(name)) return known;
    return Shader::Find(Shader::Define({.Name = name}));
  }
  static Ref<SoundPlayer> NewSound(const char* name) {
    return GameObject::Create(name,
                              [&](GameObject& object) {
                                Ref<SoundPlayer> player = object.AddComponent<SoundPlayer>();
                                player->Source = object.AddComponent<AudioSource>();
                                player->Source->Clip = New<AudioClip>(name, 100.0f);
                              })
        ->GetComponent<SoundPlayer>();
  }
  template <class T>
  static Ref<T> Make(const char* name, const std::function<void(T&)>& set = {}) {
    return GameObject::Create(name,
                              [&](GameObject& object) {
                                Ref<T> made = object.AddComponent<T>();
                                if (set) set(*made);
                              })
        ->template GetComponent<T>();
  }
  static Ref<Camera> MainCamera() {
    return Make<Camera>("Camera", [](Camera& camera) { camera.GetGameObject()->Tag = "MainCamera"; });
  }
  void Run(float seconds) {  // in steps that add up exactly
    // 1/64 has an exact binary form, so no rounding error builds up in done. A length between two
    // steps is rounded up: Run(0.1f) makes 7 frames, which is 0.109375 s.
    for (float done = 0; done < seconds; done += 1 / 64.0f) world.Frame(1 / 64.0f);
  }
  static Material& MaterialOf(IEntity& part) {
    return *part.GetComponentOf<PartRendererComponent>().Renderer->Material();
  }

  std::vector<std::string> events;  // names of the watched events that were sent
  std::set<std::string> watched;
  // Declared after events and watched, so that these exist when the world's setup registers the
  // listener and are still there while the world is torn down.
  BattleWorld world;

 private:
  void OnEvent(EcsEvent& event, std::span<IEntity* const>) override {
    std::string name(ClassOf(event).Name);
    // watched is empty at first, so nothing is recorded until a test names an event.
    if (watched.contains(name)) events.push_back(name);
  }
};

}  // namespace test
