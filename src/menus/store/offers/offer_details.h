#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace game {

class IEntity;
class ItemCarouselScreen;
class ItemStatsPanel;

/// Joins a DetailsScreenComponent with the item that it shows.
class ShownItemGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

// Sent to the item that the item screen shows.
struct ShownItemAttachEvent : EcsEvent, SharedMarker {};  // asks the server for an offer
struct ShownItemNotifyEvent : EcsEvent, SharedMarker {};  // the player accepts the offer

// From the server, to the user: the offer for the shown item is not available.
struct NoticeShowEvent : EcsEvent, SharedMarker {
  bool WithDetail = false;
  FIELDS(EcsEvent, WithDetail)
};
/// From the server: a message that the item screen shows in place of an offer.
struct DetailsMessageComponent : PlainComponent, SharedMarker {
  std::string Message;
  FIELDS(PlainComponent, Message)
};

// On an offer for the shown item.
struct OfferAmountComponent : PlainComponent, SharedMarker {
  std::uint8_t Kind = 0;
  double Amount = 0;
  FIELDS(PlainComponent, Kind, Amount)
};
struct OfferLookComponent : PlainComponent, SharedMarker {
  std::string IconKey, Name;
  FIELDS(PlainComponent, IconKey, Name)
};

struct OfferTextTablesComponent : Behaviour, IComponent {
  OrderedMap<std::uint8_t, LocalizedKey> Titles, Subtitles;  // by the kind of the offer
  FIELDS(Behaviour, Titles, Subtitles)
};

/// Shows an offer for the item on the item screen. Needs a NoticePopup on a child object.
struct DetailsScreenComponent : Behaviour, IComponent {
  Ref<ItemCarouselScreen> View;
  Ref<ItemStatsPanel> Stats;
  Ref<GameObject> TakeButton;  // accepts the offer
  FIELDS(Behaviour, View, Stats, TakeButton)

  static Ref<DetailsScreenComponent> Build(GameObject& object, const Ref<ItemCarouselScreen>& view);
  std::shared_ptr<IEntity> ShownItem() const;  // the market item; may be null
};

}  // namespace game
