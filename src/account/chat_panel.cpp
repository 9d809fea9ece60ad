/*
 * Sets the background colour and the widths of a chat's panel, with white as the text colour when
 * no palette is set.
 */
#include "account/chat_panel.h"

namespace game {

REGISTER(ChatPanel);

void ChatPanel::SetFadedColor(const Color& color) const {
  if (Background) Background->SetColor({color.R, color.G, color.B, FadedAlpha});
}

Color ChatPanel::TextColor() const {
  return PaletteColor.Palette ? PaletteColorRef::ColorChecked(PaletteColor) : Color::White;
}

void ChatPanel::SetCompact(bool isCompact) const {
  Ref<RectTransform> name = NameText->GetComponent<RectTransform>();
  const float height = name->SizeDelta().Y;
  // Both layouts add up to 396, as 86 + 310 or 56 + 340.
  name->SetSizeDelta({isCompact ? 86.0f : 56.0f, height});
  WideRect->SetSizeDelta({isCompact ? 310.0f : 340.0f, height});
}

}  // namespace game
