#pragma once

#include "framework/framework.h"
#include "platform/ui/image.h"

namespace game {

/// A bar that rises slowly and falls at once. What is neither empty nor full keeps a margin to both.
class ClampedFillBar : public Behaviour {
 public:
  float Margin = 0;
  FIELDS(Behaviour, Margin)

  static float Clamp(float value, float margin);
  float Fill() const { return target; }
  void SetFill(float value);
  void Update() override;

 private:
  const Ref<Image>& FillImage();
  Ref<Image> image;
  float target = 0;
};

}  // namespace game
