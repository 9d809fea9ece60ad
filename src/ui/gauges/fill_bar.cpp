#include "ui/gauges/fill_bar.h"

namespace game {

void FillBar::SetFill(float value) {
  if (value < 0 || value > 1) throw ArgumentError(FormatText("{0} is no fill", value));
  if (Image->Type() != ImageType::Filled) {  // it would be drawn whole
    Image->SetType(ImageType::Filled);
    Image->SetFillMethod(FillMethod::Horizontal);
    if (!Image->Sprite() && Image->Color() == Color::White) Image->SetColor({0.3f, 0.55f, 0.8f, 1});
  }
  Image->SetFillAmount(value);
}

}  // namespace game
