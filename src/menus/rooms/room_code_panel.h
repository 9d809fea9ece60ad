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

// On a room: others can join it by its code, which is its id, once that was paid for.
struct RoomCodePriceComponent : PlainComponent, SharedMarker {
  std::int64_t Price = 0;  // in the first currency
  FIELDS(PlainComponent, Price)
};
struct RoomOpenMarker : PlainComponent, SharedMarker {};
struct RoomOpenRequestEvent : EcsEvent, SharedMarker {};

// On the user: a code, and the server's refusals.
struct RoomCodeEnteredEvent : EcsEvent, SharedMarker {
  std::int64_t Code = 0;
  FIELDS(EcsEvent, Code)
};
struct RoomRefusedEvent : EcsEvent, SharedMarker {
  bool IsFull = false;  // else its battle has begun
  FIELDS(EcsEvent, IsFull)
};
struct RoomUnknownEvent : EcsEvent, SharedMarker {};

// The panel's buttons.
struct RoomCodeEnterEvent : EcsEvent {};
struct RoomCodeCopyOrCheckEvent : EcsEvent {};
struct RoomCodeShowEntryEvent : EcsEvent {};
struct RoomCodeHideEntryEvent : EcsEvent {};

/// Shows the code of the own room, or takes that of another one.
class RoomCodePanel : public Behaviour, public IComponent {
 public:
  Ref<ResourceCounterView> Counter;  // its object shows while the player is in a room
  Ref<GameObject> JoinObject;        // and this one while he is not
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
