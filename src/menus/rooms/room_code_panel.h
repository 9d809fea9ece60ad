#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

class InputFieldAdapter;
class ResourceCounterView;

// On a room. After the price is paid, other players can join with the room's id as a code.
struct RoomCodePriceComponent : PlainComponent, SharedMarker {
  std::int64_t Price = 0;  // in coins
  FIELDS(PlainComponent, Price)
};
struct RoomOpenMarker : PlainComponent, SharedMarker {};
struct RoomOpenRequestEvent : EcsEvent, SharedMarker {};

// To the user: an entered code, and the server's refusals.
struct RoomCodeEnteredEvent : EcsEvent, SharedMarker {
  std::int64_t Code = 0;
  FIELDS(EcsEvent, Code)
};
struct RoomRefusedEvent : EcsEvent, SharedMarker {
  bool IsFull = false;  // otherwise the battle has already begun
  FIELDS(EcsEvent, IsFull)
};
struct RoomUnknownEvent : EcsEvent, SharedMarker {};

// Clicks on the panel's buttons.
struct RoomCodeEnterEvent : EcsEvent {};
struct RoomCodeCopyOrCheckEvent : EcsEvent {};
struct RoomCodeShowEntryEvent : EcsEvent {};
struct RoomCodeHideEntryEvent : EcsEvent {};

/// Shows the code of the user's room. Outside a room, the player can enter the code of another room.
class RoomCodePanel : public Behaviour, public IComponent {
 public:
  Ref<ResourceCounterView> Counter;  // visible while the player is in a room
  Ref<GameObject> JoinObject;        // visible while the player is not in a room
  Ref<GameObject> Entry;
  Ref<InputFieldAdapter> Input;
  Ref<Button> EnterButton;
  Ref<Text> Message;
  LocalizedKey FullKey{"roomFull"}, StartedKey{"roomStarted"}, UnknownKey{"roomUnknown"};
  FIELDS(Behaviour, Counter, JoinObject, Entry, Input, EnterButton, Message, FullKey, StartedKey, UnknownKey)

  static Ref<RoomCodePanel> Build(GameObject& object);

  void ShowRoom(bool isInRoom);
  void ShowEntry();
  void HideEntry();
  void ShowMessage(const LocalizedKey& key);
  void CopyCode();
};

}  // namespace game
