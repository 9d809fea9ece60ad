#pragma once

#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "platform/machine/machine.h"
#include "platform/machine/testing.h"
#include "platform/ui/testing.h"
#include "services/config/config_repository.h"
#include "services/config/yaml_service.h"
#include "support/menu_world.h"
#include "ui/building/ui_tree.h"

namespace test {

using namespace game;

/// Uses the game's own configuration and texts instead of test data.
struct GameContent {
  GameContent() {
    ServiceRegistry::Instance().Register<IYamlService>(std::make_shared<YamlService>());
    auto config = std::make_shared<ConfigRepository>();
    config->LoadFrom(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content/config");
    ServiceRegistry::Instance().Register<IConfigProvider>(config);
  }
};

/// A menu with the game's own content. `installed` names the installers to run.
class ContentWorld : private GameContent, public MenuWorld {
 public:
  explicit ContentWorld(const std::vector<std::string_view>& installed = {})
      : MenuWorld([&](IEngineService& engine) {
          for (std::string_view name : installed) Install(name, engine);
        }) {
    Frame();
  }

  /// Runs all installers of a list, or a single installer by its name.
  static void Install(std::string_view name, IEngineService& engine = *Injected<IEngineService>()) {
    for (const std::string& list : Installers::Lists()) {
      if (list == name) return Installers::Run(list, engine);
      for (const auto& entry : Installers::ListOf(list)) {
        if (entry.Name == name) return entry.Install(engine);
      }
    }
    throw KeyNotFoundError(std::string(name));
  }

  /// Fills the screen with the objects that `build` creates. Returns the result of `build`.
  template <class Build>
  auto Make(const Build& build) {
    std::invoke_result_t<Build, GameObject&> made;
    Ui::Child(*Canvas, "Made", [&](GameObject& object) { made = build(object); });
    Run(0.05f);
    return made;
  }

  /// Returns the last object whose path ends with `path`, even if the object is hidden.
  Ref<GameObject> Find(std::string_view path) const {
    Ref<GameObject> found;
    for (const auto& transform : Canvas->GetComponentsInChildren<Transform>(true)) {
      std::string whole;
      for (Ref<Transform> at = transform; at; at = at->Parent()) whole = "/" + at->Name() + whole;
      if (whole.ends_with("/" + std::string(path))) found = transform->GetGameObject();
    }
    if (!found) throw KeyNotFoundError(std::string(path));
    return found;
  }
  bool Shows(std::string_view path) const { return Find(path)->ActiveInHierarchy(); }
  std::string TextOf(std::string_view path) const { return Find(path)->GetComponentInChildren<Text>(true)->Content(); }
  void ClickOn(const Ref<Object>& target) {
    Click(target);
    Run(0.4f);  // too long for a double click
  }
  void ClickOn(const char* path) { ClickOn(Find(path)); }
};

class ContentTest : public testing::Test, public ContentWorld {
 protected:
  using ContentWorld::ContentWorld;
  using ContentWorld::Run;
};

/// Returns the texts of all visible labels at or below the object.
template <class T>
std::vector<std::string> ShownTexts(const Ref<T>& object) {
  std::vector<std::string> texts;
  for (const auto& label : object->template GetComponentsInChildren<Text>()) {
    if (label->Enabled() && label->Color().A > 0) texts.push_back(label->Content());
  }
  return texts;
}

template <class T>
bool IsActive(const Ref<T>& part) {
  return part->GetTransform()->GetGameObject()->ActiveSelf();
}

}  // namespace test
