/*
 * Runs the map graphics, skybox and sweep systems in a small engine and records what they ask for.
 * A test adds entities and components, the installed systems react, and ListeningSystem writes
 * their requests and effect events into one list that the test compares. Settings are shared
 * through the global instance, so changes made by a test reach the systems and the reverse.
 */
#pragma once

#include <gmock/gmock.h>

#include "content/assets/asset_request.h"
#include "framework/engine/engine.h"
#include "framework/install.h"
#include "framework/system.h"
#include "model/options/game_settings.h"
#include "model/scenes/scene_request.h"
#include "platform/graphics/graphics.h"
#include "platform/machine/system_info.h"
#include "platform/runtime/runtime.h"
#include "render/materials/material_events.h"
#include "render/sweeps/vehicle_sweeps.h"
#include "support/expected_errors.h"

namespace test {

using namespace game;
using testing::ElementsAre;

// Entries stay in the order of arrival. A test with several cases has to clear the list between
// them.
inline PerRun<std::vector<std::string>> heard;

/// Records the requests and events of the systems.
class ListeningSystem : public EntityLookup {
 public:
  // Limits the effect events to entities with SweepShaders. Asset requests are recorded for a
  // plain Node instead.
  struct VehicleNode : Node {
    Has<SweepShaders> Look;
  };
  ListeningSystem() {
    On<&ListeningSystem::Request>();
    On<&ListeningSystem::Announce>();
  }
  void Request(OwnedAssetRequest& request, Node&) { heard->push_back(request.Name); }
  void Announce(KeyedEffectEvent& event, VehicleNode&) {
    // The sign comes from the dynamic type: an event with the key "Glow" is recorded as "-Glow" if
    // it is a KeyedFlagEventVariant and as "+Glow" otherwise.
    heard->push_back((dynamic_cast<KeyedFlagEventVariant*>(&event) ? "-" : "+") + std::string(event.Key));
  }
};

class MapSystems : public testing::Test {
 protected:
  // Selects systems by name from the installer's list, so a renamed system would silently be left
  // out here. Registration has to be complete before the engine starts.
  MapSystems() {
    for (const Installers::Entry& entry : Installers::ListOf("EffectsInstaller.Install")) {
      const std::string_view name = entry.Name;
      if (name == "MapGraphicsSystem" || name == "SkyboxQualitySystem" || name.starts_with("SweepSystem"))
        entry.Install(engine);
    }
    engine.RegisterSystem<ListeningSystem>();
    engine.Start();
    GameSettings::Instance = settings;
  }
  // Creates a new entity with each call. Keep the reference if a second component belongs on the
  // same one.
  IEntity& Entity() { return engine.GetEngine().CreateEntity("thing"); }
  // The default argument is evaluated for each call, so maps added without a root do not share an
  // object.
  IEntity& AddMap(const Ref<GameObject>& root = GameObject::Create("Map")) {
    IEntity& map = Entity();
    map.AddComponentOf<MapRootComponent>([&](auto& component) { component.Root = root; });
    return map;
  }

  Runtime runtime;
  Engine engine{nullptr, std::make_shared<GroupRegistry>()};
  std::shared_ptr<GameSettings> settings = std::make_shared<GameSettings>();
};

}  // namespace test
