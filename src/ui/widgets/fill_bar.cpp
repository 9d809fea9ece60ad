/*
 * Passes a fill between 0 and 1 to the image.
 */
#include "ui/widgets/fill_bar.h"

namespace game {

void FillBar::SetFill(float value) {
  if (value < 0 || value > 1) throw ArgumentError(FormatText("{0} is no fill", value));
  Image->SetFillAmount(value);
}

}  // namespace game
