#pragma once

#include "platform/core/game_object.h"

namespace game {

/// What all controls that are built to be clicked have in common. What a click sounds like is known above this folder.
struct ClickedControls {
  static inline void (*Built)(platform::GameObject& control) = nullptr;

  /// Adds a control, such as a Button, behind the parts that have to hear its clicks first: a click may hide the
  /// object.
  template <class T>
  static platform::Ref<T> Add(platform::GameObject& object) {
    Add(object);
    return object.AddComponent<T>();
  }
  static void Add(platform::GameObject& object);  // for an object that handles its clicks itself
};

}  // namespace game
