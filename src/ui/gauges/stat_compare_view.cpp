/*
 * Fills a widget that shows either two values on one scale or a single caption. ShowPair and
 * ShowSingle write when they are called, while FollowWidth adjusts the layout in each LateUpdate.
 */
#include "ui/gauges/stat_compare_view.h"

#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/slider.h"
#include "platform/ui/text.h"

namespace game {

static std::string Caption(std::string_view label, std::string_view value) {
  return FormatText("{0} {1}", label, value);
}

void StatCompareView::ShowPair(std::string_view title, std::string_view value, std::string_view firstLabel,
                               std::string_view secondLabel, float min, float max, float first, float second) {
  Title->SetContent(title);
  FirstCaption->SetContent(Caption(firstLabel, value));
  SecondCaption->SetContent(Caption(secondLabel, value));
  // Both sliders get the same limits before their values, all as absolute numbers: min -10, max
  // -50 and first -20 become a range of 10 to 50 and the value 20.
  for (auto& slider : {SecondSlider, FirstSlider}) {
    slider->SetMinValue(std::fabs(min));
    slider->SetMaxValue(std::fabs(max));
  }
  FirstSlider->SetValue(std::fabs(first));
  SecondSlider->SetValue(std::fabs(second));
}

void StatCompareView::ShowSingle(std::string_view title, std::string_view value, std::string_view label) {
  Title->SetContent(title);
  FirstCaption->SetContent(Caption(label, value));
  SecondImage->GetComponent<Graphic>()->SetColor(Color::Clear);
  SecondCaption->SetColor(Color::Clear);
  SecondPart->SetActive(false);
}

void StatCompareView::FollowWidth() {
  if (!SecondPart) return;
  // Only the left edge moves; the bottom offset is written back unchanged.
  WidthTarget->SetOffsetMin({WidthSource->Rect().Width, WidthTarget->OffsetMin().Y});
}

}  // namespace game
