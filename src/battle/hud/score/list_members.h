#pragma once

// Components that fill a pooled list.

#include "framework/event.h"
#include "framework/group.h"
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
struct ListFilledEvent : EcsEvent {};
struct StripFilledComponent : PlainComponent {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};
struct ListColourComponent : PlainComponent, SharedMarker {  // colour of all rows
  Color Colour = Color::White;
  FIELDS(PlainComponent, Colour)
};

// On a member. A list with a `TeamComponent` only shows members of its own side.
struct ListMemberMarker : PlainComponent, SharedMarker {};
struct ListPlaceMarker : PlainComponent, SharedMarker {};  // on a free place: adds a row without an entity
struct ListDimmedMarker : PlainComponent, SharedMarker {};
struct ListIndexComponent : PlainComponent, SharedMarker {
  std::int32_t Index = 0;  // starts at 1
  FIELDS(PlainComponent, Index)
};
struct ListIndexChangedEvent : EcsEvent, SharedMarker {};

/// On a row: gives the user's own row a different colour.
class RowColours : public Behaviour, public IComponent {
 public:
  Color Other = Color::White, Own = Color::Yellow;
  FIELDS(Behaviour, Other, Own)
};

/// On a list: shows `Target` only while the list has several members.
class SeveralMembersToggle : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Target;
  FIELDS(Behaviour, Target)
};

/// Adds a `HeldOpenMarker` to its entity while the player holds the key for `Action` in a battle.
class HeldActionListener : public Behaviour, public IComponent {
 public:
  std::string Action;
  FIELDS(Behaviour, Action)
};
struct HeldOpenMarker : PlainComponent {};

}  // namespace game
