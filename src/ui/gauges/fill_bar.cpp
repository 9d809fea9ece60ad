#include "ui/gauges/fill_bar.h"

#include "ui/building/ui_tree.h"

namespace game {

Ref<platform::Image> FillBar::AddFill(GameObject& track, std::string_view name, const Color& color) {
  const Ref<platform::Image> fill = Ui::Picture(track, name);
  fill->SetColor(color);
  fill->SetType(ImageType::Filled);
  fill->SetFillMethod(FillMethod::Horizontal);
  return fill;
}

Ref<platform::Image> FillBar::AddThinBar(GameObject& parent, std::string_view name) {
  const Ref<platform::Image> track = Ui::Picture(*Ui::Child(parent, name), "Track");
  track->SetColor(RestColor);
  Ui::Span(*track->GetGameObject(), {0, 0.4f}, {1, 0.6f});
  return AddFill(*track->GetGameObject(), "Fill", FullColor);
}

void FillBar::SetFill(float value) {
  if (value < 0 || value > 1) throw ArgumentError(FormatText("{0} is no fill", value));
  if (Image->Type() != ImageType::Filled) {  // it would be drawn whole
    Image->SetType(ImageType::Filled);
    Image->SetFillMethod(FillMethod::Horizontal);
    if (!Image->Sprite() && Image->Color() == Color::White) Image->SetColor(FullColor);
  }
  Image->SetFillAmount(value);
}

}  // namespace game
