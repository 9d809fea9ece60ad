#pragma once

#include "framework/framework.h"

namespace platform {
class RectTransform;
class Slider;
class Text;
}  // namespace platform

namespace game {

/// Shows a value before and after a change, or a single value.
class StatCompareView : public Behaviour {
 public:
  Ref<Text> FirstCaption, SecondCaption, Title;
  Ref<GameObject> SecondImage, SecondPart;
  Ref<Slider> FirstSlider, SecondSlider;
  Ref<RectTransform> WidthSource, WidthTarget;  // `WidthTarget` begins where `WidthSource` ends
  FIELDS(Behaviour, FirstCaption, SecondCaption, Title, SecondImage, SecondPart, FirstSlider, SecondSlider, WidthSource,
         WidthTarget)

  void ShowPair(std::string_view title, std::string_view value, std::string_view firstLabel,
                std::string_view secondLabel, float min, float max, float first, float second);
  void ShowSingle(std::string_view title, std::string_view value, std::string_view label);
  void FollowWidth();
  void LateUpdate() override { FollowWidth(); }
};

}  // namespace game
