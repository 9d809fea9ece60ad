#pragma once

#include "framework/component.h"
#include "platform/ui/image.h"

namespace game {

class FillBar : public Behaviour {
 public:
  Ref<platform::Image> Image;  // the first one below unless it is set
  FIELDS(Behaviour, Image)

  static constexpr Color FullColor{0.3f, 0.55f, 0.8f}, RestColor{0.3f, 0.33f, 0.38f};
  static Ref<platform::Image> AddFill(GameObject& track, std::string_view name, const Color& color);
  /// Adds a thin bar in the middle of a new child, and gives the image that fills it.
  static Ref<platform::Image> AddThinBar(GameObject& parent, std::string_view name);

  float Fill() const { return Image->FillAmount(); }
  void SetFill(float value);  // ArgumentError outside of 0 to 1
  void Awake() override {
    if (!Image) Image = GetComponentInChildren<platform::Image>();
  }
};

}  // namespace game
