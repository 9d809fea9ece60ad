#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

// Badges that appear when something needs the player's attention. A TriFlagQuery to their entity decides: the first
// answer shows the icon, the second the number, the third lets the fallback stand for a number of 0.

class IconBadgeView : public Behaviour, public IComponent {
 public:
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, Icon)
};

class NumberBadgeView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

// Messages to the objects above a badge. Somebody has to receive the first.
struct AttentionShown {};
struct AttentionHidden {};
struct AttentionPlay {};
struct AttentionRemoved {
  Ref<GameObject> Badge;
};

/// The level of the user that the entity needs.
struct BadgeRankComponent : PlainComponent, SharedMarker {
  std::int32_t Rank = 0;
  FIELDS(PlainComponent, Rank)
};
/// The level that the items of its owner need; the fallback counts while it has none.
struct BadgeThresholdComponent : PlainComponent, SharedMarker {
  std::int32_t Threshold = 0, Fallback = 0;
  FIELDS(PlainComponent, Threshold, Fallback)
};
struct OwnerLinkComponent : PlainComponent, SharedMarker {
  EntityId Owner = 0;
  FIELDS(PlainComponent, Owner)
};

// What the player has seen.

struct SeenIdComponent : PlainComponent, SharedMarker {
  EntityId Id = 0;  // goes into the user's list when the entity is selected
  FIELDS(PlainComponent, Id)
};
/// To the user: the numbers of all entities that he has not seen, by their ids.
struct UnseenQuery : EcsEvent {
  OrderedMap<EntityId, std::int32_t> Unseen;
};

struct TextPairChangedEvent : EcsEvent, SharedMarker {
  std::string First, Second;
  FIELDS(EcsEvent, First, Second)
};
struct BadgeTextsComponent : PlainComponent, SharedMarker {
  std::string First, Second;
  FIELDS(PlainComponent, First, Second)
};

// The counter of the menu, and the places of a party.

/// What waits for the player.
struct NoticeListComponent : PlainComponent, SharedMarker {
  std::vector<EntityId> Entries;
  FIELDS(PlainComponent, Entries)
};
struct NoticeListEvent : EcsEvent, SharedMarker {
  std::vector<EntityId> Entries;
  FIELDS(EcsEvent, Entries)
};

struct ActiveOptionComponent : PlainComponent, SharedMarker {};  // the member is ready
struct SlotRefreshRequestEvent : EcsEvent {};                    // from a button
struct SlotRefreshForwardEvent : EcsEvent, SharedMarker {};      // to the server, on the user

// From the server, on a member.
struct SlotSecondEvent : EcsEvent, SharedMarker {};
struct SlotThirdEvent : EcsEvent, SharedMarker {};
struct SlotStateEvent : EcsEvent, SharedMarker {};

}  // namespace game
