#pragma once

#include "platform/core/game_object.h"

namespace game {

/// Adds clickable controls to objects. The audio layer sets `Built`, which adds a click sound to each control.
struct ClickedControls {
  static inline void (*Built)(platform::GameObject& control) = nullptr;

  /// Adds a control, such as a Button, after the components that must receive its clicks first: a click can hide the
  /// object.
  template <class T>
  static platform::Ref<T> Add(platform::GameObject& object) {
    Add(object);
    return object.AddComponent<T>();
  }
  static void Add(platform::GameObject& object);  // for an object that handles clicks without a control
};

}  // namespace game
