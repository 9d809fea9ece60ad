#pragma once

#include "framework/framework.h"
#include "platform/ui/image.h"

namespace game {

/// Fills the image on the same object. Values other than 0 and 1 keep a distance of `Margin` from both ends.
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
