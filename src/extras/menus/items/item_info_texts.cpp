/*
 * Changes the parts of an item row on request. The Show methods activate a part as they fill it,
 * and none of them hides it again.
 */
#include "extras/menus/items/item_info_texts.h"

#include "content/pictures/sprite_by_key_image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"

namespace game {

void ItemInfoRowView::ShowIcon(std::string_view key) {
  IconObject->SetActive(true);
  IconObject->GetComponent<SpriteByKeyImage>()->SetKey(key);
}

void ItemInfoRowView::ShowValue(std::string_view text) {
  ValueObject->SetActive(true);
  ValueText->SetContent(text);
}

void ItemInfoRowView::ShowText(std::string_view text) {
  TextElement->GetGameObject()->SetActive(true);
  TextElement->SetContent(text);
}

void ItemInfoRowView::SetColor(const Color& colour) { TextElement->SetColor(colour); }

// Zero is relative to the anchors of `Moved`, so the resulting place depends on how they are set.
void FourTextPanel::ResetPosition() { Cast<RectTransform>(*Moved->GetTransform()).SetAnchoredPosition({}); }

}  // namespace game
