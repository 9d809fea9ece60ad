#pragma once

#include "framework/engine/engine.h"
#include "support/battle_world.h"
#include "support/chosen_systems.h"

namespace test {

/// Installs these systems of the developer tools.
inline auto Tools(std::set<std::string> systems) {
  return [systems](game::IEngineService& engine) { InstallChosen(engine, systems); };
}

/// Records sent events with their fields.
class EventWatch : private game::IEventListener {
 public:
  EventWatch() { game::Injected<game::IEngineService>()->AddEventListener(*this); }
  ~EventWatch() { game::Injected<game::IEngineService>()->RemoveEventListener(*this); }

  /// Records only events whose class name starts with `name`, from now on.
  std::vector<std::string>& Watch(std::string name) {
    watched = std::move(name);
    return seen;
  }

 private:
  void OnEvent(game::EcsEvent& event, std::span<game::IEntity* const>) override {
    if (!watched.empty() && platform::ClassOf(event).Name.starts_with(watched)) seen.push_back(event.ToText());
  }

  std::string watched;
  std::vector<std::string> seen;
};

/// Has a battle with one system of the developer tools.
class ToolsWorld : public BattleWorld, public EventWatch {
 public:
  explicit ToolsWorld(std::string_view system) : BattleWorld(Tools({std::string(system)})) {}

  game::IEntity& Entity() { return Engine().CreateEntity("entity"); }
};

}  // namespace test
