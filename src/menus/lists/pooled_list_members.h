#pragma once

// What a pooled list is filled from.

#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/behaviour.h"
#include "platform/core/color.h"

namespace game {

/// Joins the entity of a list, its members, and the entities of its rows. Those name their member in a
/// `PopupSubjectComponent`.
class PooledListGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

// On the list.
struct ListCapacityComponent : PlainComponent, SharedMarker {  // so many rows are made beforehand
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};
struct ListReadyMarker : PlainComponent {};  // it takes members
struct ListFilledEvent : EcsEvent {};
struct StripOwnerComponent : PlainComponent {  // its strip is filled
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};
struct ListColourComponent : PlainComponent, SharedMarker {  // of all rows
  Color Colour = Color::White;
  FIELDS(PlainComponent, Colour)
};

// On a member. A list with a `TeamComponent` takes those of its side only.
struct ListMemberMarker : PlainComponent, SharedMarker {};
struct ListPlaceMarker : PlainComponent,
                         SharedMarker {};  // in its place: it only counts, and gets a row without an entity
struct ListDimmedMarker : PlainComponent, SharedMarker {};
struct ListIndexComponent : PlainComponent, SharedMarker {
  std::int32_t Index = 0;  // from 1
  FIELDS(PlainComponent, Index)
};
struct ListIndexChangedEvent : EcsEvent, SharedMarker {};

/// On a row: that of the person at this machine has a colour of its own.
class RowColours : public Behaviour, public IComponent {
 public:
  Color Other = Color::White, Own = Color::Yellow;
  FIELDS(Behaviour, Other, Own)
};

/// On a list: an object that makes sense only with several members.
class SeveralMembersToggle : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Target;
  FIELDS(Behaviour, Target)
};

/// Its entity has the `HeldOpenMarker` while the player holds the action in a battle.
class HeldActionListener : public Behaviour, public IComponent {
 public:
  std::string Action;
  FIELDS(Behaviour, Action)
};
struct HeldOpenMarker : PlainComponent {};

}  // namespace game
