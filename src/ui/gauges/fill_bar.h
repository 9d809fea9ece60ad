#pragma once

#include "platform/ui/image.h"
#include "ui/looks/ui_surface.h"

namespace platform {
class Slider;
}

namespace game {

class FillBar : public Behaviour {
 public:
  Ref<platform::Image> Image;  // the first one below unless it is set
  FIELDS(Behaviour, Image)

  static constexpr Color FullColor = UiSurface::QuietText, RestColor = UiSurface::Ground;
  static constexpr float Thickness = 8;
  static Ref<platform::Image> AddFill(GameObject& track, std::string_view name, const Color& color);
  /// Adds a thin bar in the middle of a new child, and gives the image that fills it.
  static Ref<platform::Image> AddThinBar(GameObject& parent, std::string_view name);
  /// Makes the object a slider that fills such a bar. One that the player moves is amber.
  static Ref<Slider> MakeSlider(GameObject& object, const Color& color = UiSurface::Main);
  /// A slider that only shows. Of two upon each other the upper one has a clear rest.
  static Ref<Slider> AddSlider(GameObject& parent, std::string_view name, const Color& color = FullColor,
                               const Color& rest = RestColor);

  float Fill() const { return Image->FillAmount(); }
  void SetFill(float value);  // ArgumentError outside of 0 to 1
  void Awake() override {
    if (!Image) Image = GetComponentInChildren<platform::Image>();
  }
};

}  // namespace game
