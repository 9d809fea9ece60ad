#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace game {

/// For whoever builds a screen: locks everything below its object, and puts each control into an invisible frame that
/// takes the pointer in its place.
class UiRaycastWrapTool : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Run();

 private:
  void Wrap(const Ref<Component>& control);
};

}  // namespace game
