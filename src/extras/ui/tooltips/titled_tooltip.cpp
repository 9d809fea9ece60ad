/*
 * Unpacks a title and a body, turning each written backslash-n into a line break.
 */
#include "extras/ui/tooltips/titled_tooltip.h"

#include "platform/ui/text.h"

namespace game {

void TwoTextItemView::SetData(const Boxed& data) {
  const auto& [title, body] = data.As<TitledText>();
  TitleText->SetContent(ReplaceAll(title, "\\n", "\n"));
  BodyText->SetContent(ReplaceAll(body, "\\n", "\n"));
}

}  // namespace game
