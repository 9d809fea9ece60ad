#pragma once

#include "framework/framework.h"
#include "platform/ui/image.h"

namespace game {

/// Dark surfaces on which white texts can be read.
struct UiSurface {
  static Ref<Image> Window(GameObject& object);   // of a window, page or list
  static Ref<Image> Control(GameObject& object);  // of a control or card on it
};

}  // namespace game
