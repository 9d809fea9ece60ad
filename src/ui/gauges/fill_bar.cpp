/*
 * Builds bars from a track picture and a horizontally filled picture on top, and sets the fill of
 * existing images. The thin bar and both kinds of slider share AddBarIn, so they have the same
 * thickness and placement. The returned image or slider is what the caller moves afterwards.
 */
#include "ui/gauges/fill_bar.h"

#include "platform/ui/slider.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_tree.h"

namespace game {

Ref<platform::Image> FillBar::AddFill(GameObject& track, std::string_view name, const Color& color) {
  const Ref<platform::Image> fill = Ui::Picture(track, name);
  fill->SetColor(color);
  fill->SetType(ImageType::Filled);
  fill->SetFillMethod(FillMethod::Horizontal);
  return fill;
}

/// Adds a bar that is as wide as its parent and vertically centred.
static Ref<platform::Image> AddBarIn(GameObject& parent, const Color& color, const Color& rest) {
  const Ref<platform::Image> track = Ui::Picture(parent, "Track");
  track->SetColor(rest);
  const Ref<RectTransform> place = track->GetRectTransform();
  place->SetAnchorMin({0, 0.5f});
  place->SetAnchorMax({1, 0.5f});
  // The anchors span the parent's width, so 0 adds nothing to it; vertically they coincide, so
  // Thickness is the full height.
  place->SetSizeDelta({0, FillBar::Thickness});
  return FillBar::AddFill(*track->GetGameObject(), "Fill", color);
}

Ref<platform::Image> FillBar::AddThinBar(GameObject& parent, std::string_view name) {
  return AddBarIn(*Ui::Child(parent, name), FullColor, RestColor);
}

Ref<Slider> FillBar::MakeSlider(GameObject& object, const Color& color) {
  // Takes clicks everywhere in the rectangle, not only on the bar.
  object.AddComponent<platform::Image>()->SetColor(Color::Clear);
  const auto slider = object.AddComponent<Slider>();
  slider->SetFill(AddBarIn(object, color, RestColor));
  ControlLook::AddTo(object);
  return slider;
}

Ref<Slider> FillBar::AddSlider(GameObject& parent, std::string_view name, const Color& color, const Color& rest) {
  const Ref<GameObject> object = Ui::Child(parent, name);
  const auto slider = object->AddComponent<Slider>();
  // Keeps keyboard and gamepad navigation from going through a bar that is only for display.
  slider->SetNavigation({.Mode = NavigationMode::None});
  slider->SetFill(AddBarIn(*object, color, rest));
  return slider;
}

void FillBar::SetFill(float value) {
  // Throws before the image is touched, so a rejected value leaves the bar as it was.
  if (value < 0 || value > 1) throw ArgumentError(FormatText("the fill {0} is not between 0 and 1", value));
  if (Image->Type() != ImageType::Filled) {  // other image types ignore the fill amount
    Image->SetType(ImageType::Filled);
    Image->SetFillMethod(FillMethod::Horizontal);
    // Only an image with neither sprite nor tint gets the default colour; a styled one keeps its
    // look.
    if (!Image->Sprite() && Image->Color() == Color::White) Image->SetColor(FullColor);
  }
  Image->SetFillAmount(value);
}

}  // namespace game
