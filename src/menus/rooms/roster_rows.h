#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class PooledChildList;

// On a member of a room.
struct MemberLeadsMarker : PlainComponent, SharedMarker {};
struct MemberReadyMarker : PlainComponent, SharedMarker {};

/// Joins the entity of a row with its room.
class RosterListLinkComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// On a row of a roster.
class RosterRowTag : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Name;
  FIELDS(Behaviour, Name)
  EntityId MemberId = 0;
};

/// A row for each member of the room that says whether he is ready.
class RosterRows : public Behaviour, public IComponent {
 public:
  static constexpr std::uint8_t AnySide = 0;

  Ref<PooledChildList> List;
  std::uint8_t Kind = AnySide;  // of its members
  FIELDS(Behaviour, List, Kind)

  static Ref<RosterRows> Build(GameObject& object, std::uint8_t side = AnySide);
};

/// Shows its object while the room has members.
class ShownWithMembers : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Target;
  FIELDS(Behaviour, Target)
};

/// Shows its object once the user is invited somewhere.
class ShowOnEvent : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Target;
  FIELDS(Behaviour, Target)

  void Show() const { Target->SetActive(true); }
};

/// Marks an `ObjectPair` whose second object stands for "in a room".
class RoomPairMarker : public Behaviour, public IComponent {};

}  // namespace game
