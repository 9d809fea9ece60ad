/*
 * Holds two images so that one Reset call empties both.
 */
#pragma once

#include "framework/framework.h"

namespace platform {
class Image;
}

namespace game {

class FillPair : public Behaviour {
 public:
  Ref<platform::Image> First, Second;
  FIELDS(Behaviour, First, Second)
  void Reset();
};

}  // namespace game
