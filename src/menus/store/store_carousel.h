#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

class PagedItemCarousel;

/// On a special offer whose card lists its `OfferItemCounts`.
struct BundleComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;  // number in the title of the card
  FIELDS(PlainComponent, Count)
};

/// On the user: the carousel shows an extra card with this key.
struct StoreExtraComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};

/// Builds the first page of the store, with its cards and its own entity.
Ref<PagedItemCarousel> BuildStoreCarousel(GameObject& parent);

}  // namespace game
