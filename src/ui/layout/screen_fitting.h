#pragma once

#include "framework/framework.h"
#include "platform/ui/rect_transform.h"

namespace game {

/// A square that fits on the screen.
class ScreenFitSquare : public Behaviour {
 public:
  float MaxSize = 512;
  FIELDS(Behaviour, MaxSize)
  void Start() override;
  void Apply() const;

 private:
  Ref<RectTransform> rectangle;
};

/// Scales parts of the display on narrow screens.
class NarrowScreenScaler : public Behaviour {
 public:
  std::int32_t MaxWidth = 1280;  // pixels
  std::vector<Ref<GameObject>> Targets;
  Vector3 Scale = Vector3::One;
  FIELDS(Behaviour, MaxWidth, Targets, Scale)
  void Start() override;
};

}  // namespace game
