#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class BannerImage;

// On an item of the market, beside a CostRule.

/// What the first one is cheaper, for a player who has none.
struct FirstEntryBonusComponent : PlainComponent, SharedMarker {
  std::int32_t Percent = 0;
  FIELDS(PlainComponent, Percent)
};

/// A banner for the item; it is shown when it has both texts.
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
struct LinksOffComponent : PlainComponent, SharedMarker {  // anywhere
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

struct EntryRefreshEvent : EcsEvent {};  // its costs are worked out anew

struct EntryQueryEvent : EcsEvent {
  bool Result = false;
};
struct EntryLinkQuery : EntryQueryEvent {};   // its banner has a link that can be followed
struct EntryBlockQuery : EntryQueryEvent {};  // it is not blocked

// On those that players have.

struct OwnerIdComponent : PlainComponent, SharedMarker {
  EntityId Owner = 0;
  FIELDS(PlainComponent, Owner)
};
struct CostExemptComponent : PlainComponent, SharedMarker {};  // it makes the next no dearer

}  // namespace game
