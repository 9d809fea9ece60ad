#pragma once

#include "framework/node.h"
#include "menus/navigation/menu_flow.h"
#include "model/user/current_user.h"
#include "ui/menu/screen_state_manager.h"

namespace platform {
class Animator;
}  // namespace platform

namespace game {

// What most systems of the panels look at.
using UserEntity = NodeWith<CurrentUserComponent>;
using TheUser = All<UserEntity>;

/// The menu with all its popups, also those that are closed.
struct MenuEntity : Node {
  Has<ScreenStateManager> Manager;

  template <class T>
  Ref<T> Find() const {
    return Manager->GetComponentInChildren<T>(true);
  }
  /// What rests while a popup is open.
  std::vector<Ref<Animator>> Background() const {
    const auto* background = Entity->TryGetComponentOf<BackgroundAnimators>();
    return background ? background->Animators : std::vector<Ref<Animator>>();
  }
};
using TheMenu = All<MenuEntity>;

}  // namespace game
