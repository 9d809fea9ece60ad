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
struct MemberWatchesMarker : PlainComponent, SharedMarker {};  // will watch the battle instead of fighting

/// Groups the rows of a room's members.
class RosterListLinkComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// On a row of a roster: the member that the row shows.
class RosterRowTag : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Name;
  FIELDS(Behaviour, Name)
  EntityId MemberId = 0;
};

/// Lists the members of the room, and whether each member is ready.
class RosterRows : public Behaviour, public IComponent {
 public:
  static constexpr std::uint8_t AnySide = 0;

  Ref<PooledChildList> List;
  std::uint8_t Kind = AnySide;  // side of the listed members
  FIELDS(Behaviour, List, Kind)

  static Ref<RosterRows> Build(GameObject& object, std::uint8_t side = AnySide);
};

/// Shows an object while the room has members.
class ShownWithMembers : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Target;
  FIELDS(Behaviour, Target)
};

/// Shows an object once the user has received an invitation.
class ShowOnEvent : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Target;
  FIELDS(Behaviour, Target)

  void Show() const { Target->SetActive(true); }
};

/// Marks an `ObjectPair` that shows its second object while the user is in a room.
class RoomPairMarker : public Behaviour, public IComponent {};

}  // namespace game
