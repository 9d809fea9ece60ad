#pragma once

#include <gmock/gmock.h>

#include "framework/framework_test.h"
#include "framework/install.h"
#include "platform/runtime/runtime.h"
#include "services/loop/frame_tickers.h"
#include "support/chosen_systems.h"
#include "support/expected_errors.h"

namespace game {

struct RunOfApp {
  Runtime runtime;  // created before the framework
};

/// Runs the framework with some of the game's systems. `StartWith` chooses them from a list of features.
class AppTest : protected RunOfApp, public FrameworkTest {
 protected:
  void StartWith(const std::set<std::string>& systems) {
    test::InstallChosen(engine, systems);
    Start();
    GameObject::Create("Frames", [](GameObject& object) {
      object.AddComponent<PhaseTicker>();
      object.AddComponent<FrameTicker>();
    });
  }
  void Run(int frames) {
    for (int i = 0; i < frames; ++i) runtime.Frame(1 / 60.0f);
  }
};

}  // namespace game
