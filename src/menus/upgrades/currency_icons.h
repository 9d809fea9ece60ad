#pragma once

#include "framework/component.h"

namespace platform {
class Graphic;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

/// Shows the currency of a price as an icon in one of two colours. Without a currency, shows `Placeholder`.
class CurrencyIconView : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<GameObject> ImageObject, Placeholder;
  Ref<Graphic> TintedGraphic;
  Color ColourA = Color::White, ColourB = Color::Gray;
  FIELDS(Behaviour, Icon, ImageObject, Placeholder, TintedGraphic, ColourA, ColourB)

  void Set(std::string_view key, bool useColourA);
};

/// Finds the icon of a slot's price by the index of the slot.
class CurrencyIconTable : public Behaviour, public IComponent {
 public:
  struct Entry {
    std::uint8_t Key = 0;
    Ref<CurrencyIconView> View;
    RECORD(Key, View)
  };
  std::vector<Entry> Entries;
  FIELDS(Behaviour, Entries)

  Ref<CurrencyIconView> Lookup(std::uint8_t key) const;  // null if there is no icon for this slot index
};

}  // namespace game
