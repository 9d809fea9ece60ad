#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The texts of an item on the market.
struct ItemTextComponent : PlainComponent, SharedMarker {
  std::string Name, Description;
  FIELDS(PlainComponent, Name, Description)
};

struct ItemIconComponent : PlainComponent, SharedMarker {
  std::string Key;  // of a sprite
  FIELDS(PlainComponent, Key)
};

struct PrimaryPriceComponent : PlainComponent, SharedMarker {
  std::int32_t FullPrice = 0, Price = 0;  // the full one is 0 when it is not reduced
  FIELDS(PlainComponent, FullPrice, Price)
};
struct SecondaryPriceComponent : PlainComponent, SharedMarker {
  std::int32_t Unused = 0, FullPrice = 0, Price = 0;
  FIELDS(PlainComponent, Unused, FullPrice, Price)
};

// What an item on the market is.
struct CategoryMarker3 : PlainComponent, SharedMarker {};      // a paint
struct LinkRouteBComponent : PlainComponent, SharedMarker {};  // for hulls
struct CategoryMarker5 : PlainComponent, SharedMarker {};      // a container
struct VariantMarker : PlainComponent, SharedMarker {};        // of which there are variants

}  // namespace game
