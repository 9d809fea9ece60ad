#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Components of a member of a savings group, in addition to NameTextComponent.

/// Joins a member and the row that shows the member. The key is the member's id.
class PoolGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct PoolMemberComponent : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int64_t> Given;  // gifts, by the id of the receiving member
  FIELDS(PlainComponent, Given)
};
struct OwnAmountComponent : PlainComponent, SharedMarker {
  std::int64_t Amount = 0;
  FIELDS(PlainComponent, Amount)
};
struct GoalComponent : PlainComponent, SharedMarker {
  std::int64_t Amount = 0;
  FIELDS(PlainComponent, Amount)
};
struct PoolRateComponent : PlainComponent, SharedMarker {
  std::int32_t Divisor = 1, Multiplier = 1;  // price of an amount: amount * Multiplier / Divisor
  FIELDS(PlainComponent, Divisor, Multiplier)
};
// The member cannot get gifts: missing amounts must be bought.
struct PoolNoGiftsMarker : PlainComponent, SharedMarker {};

// Only for the current player, not for other members.

struct PoolRangeComponent : PlainComponent, SharedMarker {
  std::int64_t Least = 0, Most = 0;  // limits of the amount that the player can hold
  FIELDS(PlainComponent, Least, Most)
};
struct PoolOfferComponent : PlainComponent, SharedMarker {
  std::int32_t Quantity = 0, Price = 0;
  FIELDS(PlainComponent, Quantity, Price)
};
struct PoolClosedMarker : PlainComponent, SharedMarker {};  // the player cannot buy anything

// Requests to a member. Handlers fill in the answer.

struct ContributionRequest : EcsEvent {  // what the member received from others
  std::int64_t Total = 0;
  std::vector<std::string> Names;
};
struct AmountRequest : EcsEvent {
  std::int64_t Value = 0;
};
struct GoalAmountRequest : AmountRequest {};
struct SurplusRequest : AmountRequest {};        // amount that the member can give
struct CurrentAmountRequest : AmountRequest {};  // amount that counts towards the member's goal
struct ExchangeRequest : EcsEvent {
  std::int64_t Amount = 0, Result = 0;
};

struct PoolRefreshEvent : EcsEvent {};  // to each member after the amounts of one member have changed
struct PoolChangedEvent : EcsEvent {};  // to the player's own member: the bar may still show the preview of a gift

/// To the server, on the user: gives the missing amount to a member.
struct PoolGiveEvent : EcsEvent, SharedMarker {
  EntityId Member = 0;
  FIELDS(EcsEvent, Member)
};

}  // namespace game
