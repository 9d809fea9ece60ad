#pragma once

#include <map>

#include "framework/install.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

/// Adds a feature to the menu. Use it in the feature's .cpp: `MENU_PART(500, BuildStore);` with `void
/// BuildStore(MenuScene&)`. Parts are built in the order of their numbers, then of their names. Later parts are in
/// front. `Awake` runs after all parts are built.
#define MENU_PART(Number, Function) \
  static const ::game::MenuScene::Part INSTALL_NAME(menuPart, __COUNTER__)(Number, #Function, &Function)

/// Gives access to the menu while it is being built. Components without an EntityBehaviour above them join the lobby's
/// entity.
class MenuScene {
 public:
  struct Part {
    Part(int number, std::string_view name, void (*build)(MenuScene&));
  };
  static Ref<GameObject> Build();  // returns the root, with all parts

  static constexpr float BarHeight = 64, FooterHeight = 56;  // the screens are between bar and footer

  Ref<GameObject> Root;
  Ref<ScreenStateManager> Menu;

  /// Returns the object of a screen, which is active while the menu is in this state. The screen has its own entity,
  /// and the space between bar and footer.
  GameObject& Screen(ScreenState state);
  // Layers in front of the screens, from back to front:
  Ref<GameObject> Bar;     // a row along the upper edge
  Ref<GameObject> Panels;  // visible on all screens, such as the footer
  Ref<GameObject> Popups;
  Ref<GameObject> Cover;  // covers the whole menu, such as the login

 private:
  explicit MenuScene(GameObject& root);
  void ShowScreensByState();

  Ref<GameObject> screenArea;
  std::map<ScreenState, Ref<GameObject>> screens;
};

}  // namespace game
