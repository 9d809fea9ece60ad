#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class RosterPanel;

// On the entities of a room, which the server shares.
struct RoomSideMarker : PlainComponent, SharedMarker {};  // one side of the room, with a `TeamComponent`
struct SideFullMarker : PlainComponent, SharedMarker {};
struct JoinPermissionComponent : PlainComponent, SharedMarker {  // on the room, until the user has chosen how to join
  bool Allowed = false;
  FIELDS(PlainComponent, Allowed)
};

// To the room or one of its sides, and forwarded to the server.
struct RoomJoinEvent : EcsEvent, SharedMarker {};
struct ChoiceFlagEvent : EcsEvent, SharedMarker {
  static constexpr std::string_view WatchKey = "watch";

  bool Flag = false;  // the user watches, but was also allowed to play
  std::string Key;
  FIELDS(EcsEvent, Flag, Key)
};
struct RoomChoiceMadeEvent : EcsEvent, SharedMarker {};
struct RoomLeaveEvent : EcsEvent, SharedMarker {};
struct RoomStartEvent : EcsEvent, SharedMarker {};       // the room's owner starts the battle
struct RoomSideChangeEvent : EcsEvent, SharedMarker {};  // the user changes to this side

// From the server, to the room.
struct RoomReadyEvent : EcsEvent, SharedMarker {};
struct RoomChoiceRefusedEvent : EcsEvent, SharedMarker {};  // the choice was not possible

/// The buttons to play or watch a room's battle.
class ChoicePanel : public Behaviour, public IComponent {
 public:
  Ref<GameObject> ButtonA;           // play, in a mode without sides
  Ref<GameObject> ButtonB, ButtonC;  // play for side 1 or 2
  Ref<GameObject> ButtonD;           // watch
  FIELDS(Behaviour, ButtonA, ButtonB, ButtonC, ButtonD)

  static Ref<ChoicePanel> Build(GameObject& object);  // the panel's entity exists while the panel is visible

  const Ref<GameObject>& ButtonFor(int side) const;  // throws ArgumentError unless the side is 1 or 2
  void DisableAll() const;
  void DisableAndHideAll() const;
};

/// The rules of the room, on its `RosterPanel`.
class RoomRulesRow : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Status;
  Ref<Text> CountText, FirstText, BorderText, SecondText;
  LocalizedKey SuffixKey{"roomMinutesShort"}, KeyOne{"roomOn"}, KeyTwo{"roomOff"};
  FIELDS(Behaviour, Status, CountText, FirstText, BorderText, SecondText, SuffixKey, KeyOne, KeyTwo)
};

/// On a room while a roster shows it.
struct RoomShownComponent : PlainComponent {
  Ref<RosterPanel> Panel;
};

/// Adds the choice, the rules, the scores and the members' states to a roster.
void AddRoomControls(RosterPanel& roster);

}  // namespace game
