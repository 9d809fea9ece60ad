#pragma once

#include <gmock/gmock.h>

#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/machine/testing.h"
#include "platform/ui/testing.h"
#include "platform/ui/ui.h"
#include "support/chosen_systems.h"
#include "support/menu_world.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"

using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

/// Sets up a menu with the systems that the caller names.
class WidgetWorld : public test::MenuWorld {
 public:
  explicit WidgetWorld(const std::vector<std::string_view>& systems = {},
                       const std::function<void(IEngineService&)>& install = {})
      : MenuWorld([&](IEngineService& engine) {
          test::InstallChosen(engine, systems);
          if (install) install(engine);
        }) {
    Frame();
  }

  /// Builds an object, in the middle of the screen by default, and runs a frame. Returns the result of `build`.
  template <class Build>
  auto Make(Vector2 size, const Build& build, Vector2 position = {}) {
    std::invoke_result_t<Build, GameObject&> made;
    Add("Widget", [&](GameObject& object) {
      Ui::Place(object, {0.5f, 0.5f}, position, size);
      made = build(object);
    });
    Frames(2);
    return made;
  }
  template <class T>
  Ref<T> Make(const std::function<void(T&, GameObject&)>& build = {}) {
    return Make({400, 100}, [&](GameObject& object) {
      auto made = object.AddComponent<T>();
      if (build) build(*made, object);
      return made;
    });
  }

  void Frames(int count) {
    while (count-- > 0) Frame();
  }
  void ClickOn(const Ref<Object>& target, int button = 0, int count = 1) {
    Click(target, button, count);
    Frames(2 + 2 * count);
  }
  void TapKey(KeyCode key) {
    Tap(key);
    Frames(3);
  }
};

template <class T>
bool IsShown(const Ref<T>& part) {
  return part->GetTransform()->GetGameObject()->ActiveSelf();
}

template <class T>
Vector2 PlaceOf(const Ref<T>& part) {
  return WidgetTree::RectOf(part)->AnchoredPosition();
}

/// Returns the texts of all visible labels on the object and below.
template <class T>
std::vector<std::string> TextsIn(const Ref<T>& part) {
  std::vector<std::string> texts;
  for (auto& label : part->template GetComponentsInChildren<Text>()) texts.push_back(label->Content());
  return texts;
}
