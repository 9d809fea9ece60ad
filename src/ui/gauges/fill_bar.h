#pragma once

#include "platform/ui/image.h"
#include "ui/looks/ui_surface.h"

namespace platform {
class Slider;
}

namespace game {

class FillBar : public Behaviour {
 public:
  Ref<platform::Image> Image;  // default: the first image on the object or below
  FIELDS(Behaviour, Image)

  static constexpr Color FullColor = UiSurface::QuietText, RestColor = UiSurface::Ground;
  static constexpr float Thickness = 8;
  static Ref<platform::Image> AddFill(GameObject& track, std::string_view name, const Color& color);
  /// Adds a child with a thin bar in the middle. Returns the image that fills the bar.
  static Ref<platform::Image> AddThinBar(GameObject& parent, std::string_view name);
  /// Makes the object a slider that the player can move.
  static Ref<Slider> MakeSlider(GameObject& object, const Color& color = UiSurface::Main);
  /// Adds a slider that the player cannot move. A slider in front of another slider needs a transparent `rest`.
  static Ref<Slider> AddSlider(GameObject& parent, std::string_view name, const Color& color = FullColor,
                               const Color& rest = RestColor);

  float Fill() const { return Image->FillAmount(); }
  void SetFill(float value);  // throws ArgumentError unless the value is from 0 to 1
  void Awake() override {
    if (!Image) Image = GetComponentInChildren<platform::Image>();
  }
};

}  // namespace game
