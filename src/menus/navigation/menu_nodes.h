#pragma once

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/menu_flow.h"
#include "model/user/current_user.h"
#include "ui/menu/screen_state_manager.h"

namespace platform {
class Animator;
}  // namespace platform

namespace game {

// Nodes that most systems of the panels use.
using UserEntity = NodeWith<CurrentUserComponent>;
using TheUser = All<UserEntity>;

/// The menu. `Find` also finds components of closed popups.
struct MenuEntity : Node {
  Has<ScreenStateManager> Manager;

  template <class T>
  Ref<T> Find() const {
    return Manager->GetComponentInChildren<T>(true);
  }
  /// Returns the animators that pause while a popup is open.
  std::vector<Ref<Animator>> Background() const {
    const auto* background = Entity->TryGetComponentOf<BackgroundAnimators>();
    return background ? background->Animators : std::vector<Ref<Animator>>();
  }
};
using TheMenu = All<MenuEntity>;

}  // namespace game
