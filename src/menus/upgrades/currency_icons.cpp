/*
 * Shows the currency of a price as a tinted icon or a placeholder, and finds the icon for a slot
 * index by a linear search in which the first match wins.
 */
#include "menus/upgrades/currency_icons.h"

#include "content/pictures/sprite_by_key_image.h"
#include "platform/ui/graphic.h"

namespace game {

void CurrencyIconView::Set(std::string_view key, bool useColourA) {
  Placeholder->SetActive(key.empty());
  ImageObject->SetActive(!key.empty());
  Icon->SetKey(key);
  TintedGraphic->SetColor(useColourA ? ColourA : ColourB);
}

Ref<CurrencyIconView> CurrencyIconTable::Lookup(std::uint8_t key) const {
  for (const Entry& entry : Entries) {
    if (entry.Key == key) return entry.View;
  }
  return nullptr;
}

}  // namespace game
