#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/engine/composition.h"
#include "platform/core/testing.h"
#include "platform/machine/files.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "services/application/app_platform.h"
#include "services/config/config_repository.h"
#include "services/config/yaml_service.h"
#include "support/expected_errors.h"
#include "support/frames.h"

namespace game {

/// Registers engine, configuration and framework like the start-up does, and records the events that were sent.
class ServicesTest : public testing::Test, private IEventListener {
 protected:
  using Path = std::filesystem::path;

  ServicesTest() {
    YamlServiceStep().Start(nullptr);
    ConfigRepositoryStep().Start(nullptr);
    FrameworkComposition::Compose();
    Injected<IEngineInternal>()->Start();
    Injected<IEngineService>()->AddEventListener(*this);
  }
  ~ServicesTest() override { ServiceRegistry::Reset(); }

  /// Writes a file into a temporary folder, which is deleted after the test.
  Path Write(const Path& name, std::string_view text) {
    Path path = folder / name;
    Directory::Create(path.parent_path());
    File::WriteAllText(path, text);
    return path;
  }
  Path WriteConfig(const Path& name, std::string_view text) { return Write("content/config" / name, text); }

  ConfigRepository& Repository() { return Cast<ConfigRepository>(*Injected<IConfigProvider>()); }

  Runtime runtime;
  const Path folder = Application::DataPath().parent_path();  // folder of the installation
  std::vector<std::string> events;

 private:
  void OnEvent(EcsEvent& event, std::span<IEntity* const>) override {
    if (ClassOf(event).Name != "EntityReadyEvent") events.emplace_back(ClassOf(event).Name);
  }
};

}  // namespace game
