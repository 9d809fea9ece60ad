#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

class PagedItemCarousel;

/// On a special offer whose card lists its `OfferItemCounts`.
struct BundleComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;  // in its title
  FIELDS(PlainComponent, Count)
};

/// On the user: the carousel shows a further card of this key.
struct StoreExtraComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};

/// The store's first page, with the store's cards and an entity of its own.
Ref<PagedItemCarousel> BuildStoreCarousel(GameObject& parent);

}  // namespace game
