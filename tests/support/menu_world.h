#pragma once

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "framework/framework_test.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/ui.h"
#include "ui/menu/screen_state_manager.h"

namespace test {

/// The menu on this machine: a canvas, its screen manager with the lobby entity, and the texts that a test sets. There
/// is no server; the test takes its role.
class MenuWorld : private game::IEventListener {
 public:
  /// `install` can add systems, which is possible only before the engine starts.
  explicit MenuWorld(const std::function<void(game::IEngineService&)>& install = {});
  ~MenuWorld();

  void SetText(const std::string& key, const std::string& text);
  void Run(float seconds) { runtime.Advance(seconds, 1 / 60.0f); }
  void Frame(float seconds = 1 / 60.0f) { runtime.Frame(seconds); }

  game::IEngine& Engine();
  game::IEntity& Entity(const std::string& name) { return Engine().CreateEntity(name); }
  /// Adds a child with a rectangle to the canvas.
  platform::Ref<platform::GameObject> Add(const std::string& name, const platform::GameObject::Build& build = {});

  int Count(std::string_view event) const { return static_cast<int>(std::count(Events.begin(), Events.end(), event)); }
  std::vector<std::string> Events;  // names of all sent events except frame events
  std::vector<int> Screens;         // codes of the sent screen events

  platform::Ref<platform::GameObject> Canvas;
  platform::Ref<game::ScreenStateManager> Menu;
  game::IEntity* Lobby = nullptr;

 private:
  void OnEvent(game::EcsEvent& event, std::span<game::IEntity* const> targets) override;

  struct Texts;
  platform::Runtime runtime;
  std::shared_ptr<Texts> texts;
};

}  // namespace test
