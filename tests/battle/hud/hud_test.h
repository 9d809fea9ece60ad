/*
 * Sets up the battle display for tests: services, systems, one game object with the tickers and
 * key bindings, a camera and a map. When the constructor ends, the canvases are known and one
 * frame has passed; tests then create entities through the helpers and let time pass with Run,
 * Frame or Tap. Reactions to a new component or an event can often be checked at once, while fades
 * and the removal of objects need frames. The services sit in one global registry, which the
 * destructor resets.
 */
#pragma once

#include "battle/camera/camera_component.h"
#include "battle/hud/hud_canvases.h"
#include "battle/input/input_start.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/framework_test.h"
#include "framework/scene/entity_behaviour.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/scenes/scene_request.h"
#include "platform/animation/animator.h"
#include "platform/machine/input.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/ui.h"
#include "services/loop/frame_tickers.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace game {

/// The battle display of the game with all its systems, keys and texts, but without vehicles and without a server. The
/// tests create the entities that the server would share.
class HudTest : public testing::Test {
 protected:
  HudTest() {
    // The services are registered before Compose and the installers run, and the engine starts
    // after both installers, so it starts with their systems in place. The members texts and
    // runtime exist already, since member initializers run before this body.
    auto config = std::make_shared<HandMadeConfig>();
    config->Documents.Add(std::string(Localization::TableName), texts);
    ServiceRegistry::Instance().Register<IConfigProvider>(config);
    ServiceRegistry::Instance().Register<IYamlService>(std::make_shared<ConverterList>());
    ServiceRegistry::Instance().Register<ITimeSource>(std::make_shared<EngineTimeSource>());
    FrameworkComposition::Compose();
    Installers::Run("BattleInstaller.RegisterServices", *Injected<IEngineService>());
    Installers::Run("HudInstaller.RegisterSystems", *Injected<IEngineService>());
    Injected<IEngineInternal>()->Start();
    GameObject::Create("Game", [](GameObject& object) {
      object.AddComponent<PhaseTicker>();
      object.AddComponent<FrameTicker>();
      object.AddComponent<InputBindingsLoader>()->BindingPrefabs = {VehicleBindings(), CameraBindings(), HudBindings()};
    });
    View = GameObject::Create("Camera", [](GameObject& object) { object.Tag = "MainCamera"; })->AddComponent<Camera>();
    Entity().AddComponentOf<CameraComponent>().Camera = View;
    EnterMap();
    runtime.Frame(0.01f);
  }
  ~HudTest() override { ServiceRegistry::Reset(); }

  // Creates a map and takes the two canvases from the components that the systems put on it within
  // the call. A test that deletes the map calls this again; until then Map points to a deleted
  // entity.
  void EnterMap() {
    Map = &Entity<MapRootComponent>();
    Display = Map->GetComponentOf<ScreenCanvasSource>().Instance;
    InWorld = Map->GetComponentOf<WorldCanvasSource>().Instance;
  }
  void Run(float seconds) { runtime.Advance(seconds, 1 / 60.0f); }
  void Frame(float seconds = 1 / 60.0f) { runtime.Frame(seconds); }
  void Tap(KeyCode key) {
    platform::Tap(key);
    // The frame lets the game read the key; without it a test would see the state from before the
    // press.
    Frame();
  }

  template <class T>
  T& Widget() const {
    // The argument true includes inactive objects, so hidden widgets are found too. The widget has
    // to exist, because the result is dereferenced.
    return *Display->GetComponentInChildren<T>(true);
  }
  IEngine& World() const { return Injected<IEngineService>()->GetEngine(); }
  template <class... Components>
  IEntity& Entity() const {
    // The components are added from left to right; with an empty list the entity stays bare.
    IEntity& entity = World().CreateEntity("Entity");
    (entity.AddComponentOf<Components>(), ...);
    return entity;
  }
  /// Creates the player's vehicle with 1000 health.
  IEntity& OwnVehicle() const {
    IEntity& vehicle = Entity<DriveInputComponent>();
    vehicle.AddOwnGroup<VehicleGroupComponent>();
    vehicle.AddOwnGroup<PlayerGroupComponent>();
    // The vehicle starts a team group of its own instead of joining the numbered group of a side,
    // as Player does.
    vehicle.AddOwnGroup<TeamGroupComponent>();
    vehicle.AddComponentOf<HealthRangeComponent>([](auto& range) { range.Value = 1000; });
    vehicle.AddComponentOf<HealthComponent>([](auto& health) { health.Value = 1000; });
    vehicle.AddComponentOf<PartsShownMarker>();
    return vehicle;
  }
  /// Creates a player of a side. The key of the side's group is the number of the side.
  IEntity& Player(const std::string& name, std::uint8_t team) const {
    IEntity& player = Entity<IconComponent>();
    player.AddOwnGroup<PlayerGroupComponent>();
    player.JoinGroup<TeamGroupComponent>(team);
    player.AddComponentOf<TeamComponent>([&](auto& side) { side.Team = team; });
    player.GetComponentOf<IconComponent>().Number = 1;
    player.AddComponentOf<NameComponent>([&](auto& text) { text.Name = name; });
    return player;
  }
  /// Adds another widget with its own entity.
  template <class T>
  static T& Add(const std::function<void(GameObject&, T&)>& build = [](GameObject&, T&) {}) {
    Ref<T> widget;
    GameObject::Create("Widget", [&](GameObject& object) {
      object.AddComponent<RectTransform>();
      object.AddComponent<Animator>();
      widget = object.AddComponent<T>();
      build(object, *widget);
      // Added last, so the behaviour meets the widget as build left it.
      object.AddComponent<EntityBehaviour>()->EnableScoped = true;
    });
    return *widget;
  }
  template <class E>
  void Send(IEntity& target, E event = {}) const {
    World().ScheduleEvent(event, target);
  }

  /// Each key is its own text, unless the test sets a text.
  struct TextTable : HandMadeNode {
    ConfigValue TryGetEntries(std::string_view key) override {
      auto entry = std::make_shared<ConfigMap>();
      // A widget that asks for the key hudMarkerEnemy thus shows hudMarkerEnemy, which tests can
      // compare without real translations.
      entry->Add("text", ConfigValue(Texts.Contains(key) ? Texts.At(key) : std::string(key)));
      return entry;
    }
  };

 private:
  std::shared_ptr<TextTable> texts = std::make_shared<TextTable>();
  Runtime runtime;

 protected:
  // The config and the fixture share one table, so later lookups return the new text.
  void SetText(const std::string& key, const std::string& text) { texts->Texts[key] = text; }
  Ref<GameObject> Display, InWorld;  // the two canvases
  Ref<Camera> View;                  // at the origin, looks along the z axis
  IEntity* Map;
};

}  // namespace game
