#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class BannerImage;

// On an item of the market.

/// A banner for the item. It is shown only if `ImageText` and `LinkText` are set.
struct BannerTextsComponent : PlainComponent, SharedMarker {
  static constexpr std::string_view LinkSign = "<link=";

  std::string ImageText, LinkText;
  FIELDS(PlainComponent, ImageText, LinkText)

  bool HasLinkText() const { return ImageText.find(LinkSign) != std::string::npos; }
};
class EntryBannerView : public Behaviour, public IComponent {
 public:
  static constexpr float AspectRatio = 300.0f / 173;

  Ref<BannerImage> Banner;
  FIELDS(Behaviour, Banner)
};
struct LinksOffComponent : PlainComponent, SharedMarker {  // on any entity: can disable the links of all banners
  bool IsOff = false;
  FIELDS(PlainComponent, IsOff)
};
struct QueryBlockComponent : PlainComponent, SharedMarker {};

struct EntryValueComponent : PlainComponent {
  std::int32_t Value = 0;
};
// From the server.
struct EntryValueChangedEvent : EcsEvent, SharedMarker {
  std::int32_t Value = 0;
  FIELDS(EcsEvent, Value)
};
struct EntryValueClearedEvent : EcsEvent, SharedMarker {};

struct EntryQueryEvent : EcsEvent {
  bool Result = false;
};
struct EntryLinkQuery : EntryQueryEvent {};   // whether the item's banner has a link and links are enabled
struct EntryBlockQuery : EntryQueryEvent {};  // whether the item is not blocked

}  // namespace game
