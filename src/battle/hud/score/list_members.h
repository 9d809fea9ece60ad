#pragma once

// Components that fill a pooled list.

#include "framework/event.h"
#include "framework/group.h"
#include "framework/node.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/behaviour.h"
#include "platform/core/color.h"

namespace game {

/// Groups the entity of a list, its members, and the entities of its rows. A row refers to its member with a
/// `PopupSubjectComponent`.
class PooledListGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

// On the list.
struct ListCapacityComponent : PlainComponent, SharedMarker {  // number of rows to create in advance
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};
struct ListReadyMarker : PlainComponent {};  // the list can now get members
struct StripFilledComponent : PlainComponent {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};

// On a member. A list with a `TeamComponent` only shows members of its own side.
struct ListMemberMarker : PlainComponent, SharedMarker {};
struct ListDimmedMarker : PlainComponent, SharedMarker {};
struct ListIndexComponent : PlainComponent, SharedMarker {
  std::int32_t Index = 0;  // starts at 1
  FIELDS(PlainComponent, Index)
};
struct ListIndexChangedEvent : EcsEvent, SharedMarker {};

/// On a row: gives the player's own row a different colour.
class RowColours : public Behaviour, public IComponent {
 public:
  Color Other = Color::White, Own = Color::Yellow;
  FIELDS(Behaviour, Other, Own)
};

/// Adds a `HeldOpenMarker` to its entity while the player holds the key for `Action` in a battle.
class HeldActionListener : public Behaviour, public IComponent {
 public:
  std::string Action;
  FIELDS(Behaviour, Action)
};
struct HeldOpenMarker : PlainComponent {};

template <class T>
struct OfList : NodeWith<T> {
  Has<PooledListGroupComponent> Group;
};
template <class P>
using InList = Joined<PooledListGroupComponent, P>;

}  // namespace game
