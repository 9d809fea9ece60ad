#pragma once

#include "support/menu_world.h"

using namespace game;
using testing::ElementsAre;

/// Sets up a menu with the systems of its folders and screens. `describe` runs before Awake.
struct SmallViews : testing::Test {
  template <class T>
  Ref<T> Make(const std::function<void(T&, GameObject&)>& describe = {}) {
    return world
        .Add("View",
             [&](GameObject& object) {
               auto made = object.AddComponent<T>();
               if (describe) describe(*made, object);
             })
        ->template GetComponent<T>();
  }
  test::MenuWorld world{[](IEngineService& engine) {
    Installers::Run("MenuFolderInstaller.Install", engine);
    Installers::Run("MenuScreensInstaller.Install", engine);
  }};
};
