#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace game {

/// A tool for building screens: disables all controls below its object, and wraps each control in an invisible frame
/// that receives the pointer events.
class UiRaycastWrapTool : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Run();

 private:
  void Wrap(const Ref<Component>& control);
};

}  // namespace game
