#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

// Badges that appear when something needs the player's attention. A badge sends a TriFlagQuery to its entity. The first
// answer shows the icon, and the second shows the number. The third allows the fallback number if the number is 0.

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

// Messages to the parents of a badge. An error is logged if no parent receives AttentionShown.
struct AttentionShown {};
struct AttentionHidden {};
struct AttentionPlay {};
struct AttentionRemoved {
  Ref<GameObject> Badge;
};

/// User level that the entity requires.
struct BadgeRankComponent : PlainComponent, SharedMarker {
  std::int32_t Rank = 0;
  FIELDS(PlainComponent, Rank)
};
/// On a number badge. The badge is visible until all items of `OwnerLinkComponent::Owner` have reached the level
/// `Threshold`. If the owner has no items and `Threshold` is 0, the badge shows the number `Fallback`.
struct BadgeThresholdComponent : PlainComponent, SharedMarker {
  std::int32_t Threshold = 0, Fallback = 0;
  FIELDS(PlainComponent, Threshold, Fallback)
};
struct OwnerLinkComponent : PlainComponent, SharedMarker {
  EntityId Owner = 0;
  FIELDS(PlainComponent, Owner)
};

// Entities that the player has already seen.

struct SeenIdComponent : PlainComponent, SharedMarker {
  EntityId Id = 0;  // added to the user's list of seen ids when the entity is selected
  FIELDS(PlainComponent, Id)
};
/// To the user: collects the entities that the player has not seen yet.
struct UnseenQuery : EcsEvent {
  OrderedMap<EntityId, std::int32_t> Unseen;  // the `NumberComponent` of each entity, by entity id
};

}  // namespace game
