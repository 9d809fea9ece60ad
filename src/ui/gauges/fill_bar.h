#pragma once

#include "framework/component.h"
#include "platform/ui/image.h"

namespace game {

class FillBar : public Behaviour {
 public:
  Ref<platform::Image> Image;  // the first one below unless it is set
  FIELDS(Behaviour, Image)

  float Fill() const { return Image->FillAmount(); }
  void SetFill(float value);  // ArgumentError outside of 0 to 1
  void Awake() override {
    if (!Image) Image = GetComponentInChildren<platform::Image>();
  }
};

}  // namespace game
