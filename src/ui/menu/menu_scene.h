#pragma once

#include <map>

#include "framework/install.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

/// Adds a feature to the menu, in the feature's .cpp: `MENU_PART(500, BuildStore);` with `void BuildStore(MenuScene&)`.
/// Parts are built by number, then by name, and later ones lie in front. Nothing wakes before all are built.
#define MENU_PART(Number, Function) \
  static const ::game::MenuScene::Part INSTALL_NAME(menuPart, __COUNTER__)(Number, #Function, &Function)

/// The menu while it is being built. Components that stand below no entity behaviour of their own join the lobby.
class MenuScene {
 public:
  struct Part {
    Part(int number, std::string_view name, void (*build)(MenuScene&));
  };
  static Ref<GameObject> Build();  // the root, with all parts

  static constexpr float BarHeight = 64, FooterHeight = 56;  // the screens lie between them

  Ref<GameObject> Root;
  Ref<ScreenStateManager> Menu;

  /// Active while the menu is in this state, with an entity of its own. It has the window between bar and footer.
  GameObject& Screen(ScreenState state);
  // In front of the screens, in this order:
  Ref<GameObject> Bar;     // a row along the upper edge
  Ref<GameObject> Panels;  // what stays while screens change, as the footer does
  Ref<GameObject> Popups;
  Ref<GameObject> Cover;  // what hides the whole menu: login, tutorial

 private:
  explicit MenuScene(GameObject& root);
  void ShowScreensByState();

  Ref<GameObject> screenArea;
  std::map<ScreenState, Ref<GameObject>> screens;
};

}  // namespace game
