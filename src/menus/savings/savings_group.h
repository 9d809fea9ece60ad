#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On a member of a savings group, beside his name.

/// Joins a member and his row; its key is the member's id.
class PoolGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct PoolMemberComponent : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int64_t> Given;  // to whom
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
  std::int32_t Divisor = 1, Multiplier = 1;  // what it costs to buy
  FIELDS(PlainComponent, Divisor, Multiplier)
};
struct PoolNoGiftsMarker : PlainComponent, SharedMarker {};  // what he lacks has to be bought

// On the member at this machine.

struct PoolRangeComponent : PlainComponent, SharedMarker {
  std::int64_t Least = 0, Most = 0;  // that he can hold
  FIELDS(PlainComponent, Least, Most)
};
struct PoolOfferComponent : PlainComponent, SharedMarker {
  std::int32_t Quantity = 0, Price = 0;
  FIELDS(PlainComponent, Quantity, Price)
};
struct PoolClosedMarker : PlainComponent, SharedMarker {};  // he can buy nothing

// Questions to a member.

struct ContributionRequest : EcsEvent {  // what others have given him
  std::int64_t Total = 0;
  std::vector<std::string> Names;
};
struct AmountRequest : EcsEvent {
  std::int64_t Value = 0;
};
struct GoalAmountRequest : AmountRequest {};
struct SurplusRequest : AmountRequest {};        // what he can give
struct CurrentAmountRequest : AmountRequest {};  // how much of his goal he has
struct ExchangeRequest : EcsEvent {
  std::int64_t Amount = 0, Result = 0;
};

struct PoolRefreshEvent : EcsEvent {};
struct PoolChangedEvent : EcsEvent {};

/// To the server, on the user: gives a member what he lacks.
struct PoolGiveEvent : EcsEvent, SharedMarker {
  EntityId Member = 0;
  FIELDS(EcsEvent, Member)
};

}  // namespace game
