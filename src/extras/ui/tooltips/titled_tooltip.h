#pragma once

#include "ui/tooltips/tooltip.h"

namespace platform {
class Text;
}

namespace game {

/// The content of a tooltip with a title.
class TwoTextItemView : public Behaviour, public ITooltipContent {
 public:
  Ref<Text> TitleText, BodyText;
  FIELDS(Behaviour, TitleText, BodyText)

  void SetData(const Boxed& data);  // `data` contains a TitledText
  void SetContent(const Boxed& content) override { SetData(content); }
};

}  // namespace game
