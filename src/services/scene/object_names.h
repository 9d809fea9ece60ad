/*
 * Compares the name of an object, or of a component's direct parent, with a given text; ancestors
 * further up are not looked at.
 */
#pragma once

#include "framework/framework.h"

namespace game {

/// Tells objects by their names.
struct ObjectTests {
  static bool IsNamed(const Ref<Object>& object, std::string_view name) { return object->Name() == name; }
  static bool ParentIsNamed(const Ref<Component>& component, std::string_view name) {
    return component->GetTransform()->Parent()->Name() == name;
  }
};

}  // namespace game
