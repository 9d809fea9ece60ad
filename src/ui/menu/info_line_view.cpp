/*
 * Writes a text into the label below a line and makes both visible.
 */
#include "ui/menu/info_line_view.h"

#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"

namespace game {

void InfoLineView::ShowText(const Ref<Component>& line, std::string_view text) {
  auto rectangle = line->GetComponent<RectTransform>();
  // Keeps the width and changes only the height.
  rectangle->SetSizeDelta({rectangle->SizeDelta().X, 50});
  // The argument includes inactive children, so a hidden label is found and can be activated
  // below.
  auto label = line->GetComponentInChildren<Text>(true);
  label->SetContent(text);
  label->GetGameObject()->SetActive(true);
  line->GetGameObject()->SetActive(true);
}

void InfoLineView::Hide() { GetGameObject()->SetActive(false); }

}  // namespace game
