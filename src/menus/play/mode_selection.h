#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

/// The screen with a card for each battle mode.
class MenuScreenComponent : public Behaviour, public IComponent {
 public:
  Ref<Transform> Cards;
  FIELDS(Behaviour, Cards)

  bool Busy = false;  // no mode can be picked
};

/// The card of a mode, and a component of the mode's entity.
class ModeCard : public Behaviour, public IComponent {
 public:
  Ref<Text> Title;
  Ref<GameObject> Lock;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, Title, Lock, Icon)

  std::shared_ptr<IEntity> Screen;
  bool IsLeaving = false;  // the card is destroyed at the end of the frame

  void Pick();
};

Ref<GameObject> ModeCardPrefab();
void BuildModeScreen(GameObject& screen);

struct ScreenPickEvent : EcsEvent {};  // to the screen of the modes and to the clicked mode

/// From the server, to a mode: picks the mode for the leader of a party.
struct ConditionalPickEvent : EcsEvent, SharedMarker {
  std::shared_ptr<IEntity> Condition;  // null: nothing is picked
  std::shared_ptr<IEntity> Target;     // gets the `EntryActivatedEvent`
  FIELDS(EcsEvent, Condition, Target)
};

// Clicks on the buttons of a party or a room. To the panel with the buttons.

struct ActionRequestEvent : EcsEvent {};
struct SecondaryActionRequestEvent : EcsEvent {};
struct ActionShortcutEvent : EcsEvent {};
struct ChooseRequestEvent : EcsEvent {};
struct PendingIdRequestEvent : EcsEvent {};
struct ConfirmRequestEvent : EcsEvent {};
struct StateSevenRequestEvent : EcsEvent {};
struct ReopenClearRequestEvent : EcsEvent {};
struct StateMinus21RequestEvent : EcsEvent {};
struct GuardedOpenEvent : EcsEvent {};  // opens the list of rooms
struct CancelRequestEvent : EcsEvent {};

// Sent to the server after clicks on the buttons of a party.

struct MenuActionRelayEvent : EcsEvent, SharedMarker {};
struct ActionForwardEvent : EcsEvent, SharedMarker {};
struct ConfirmForwardEvent : EcsEvent, SharedMarker {};
struct CancelForwardEvent : EcsEvent, SharedMarker {};
struct EntityChosenEvent : EcsEvent, SharedMarker {
  game::EntityId EntityId = 0;
  bool Marked = false;
  FIELDS(EcsEvent, EntityId, Marked)
};
struct PendingEntityIdEvent : EcsEvent, SharedMarker {
  game::EntityId EntityId = 0;
  FIELDS(EcsEvent, EntityId)
};

struct ChoiceMarkerComponent : PlainComponent, SharedMarker {};
struct PendingActionComponent : PlainComponent, SharedMarker {};  // the server waits for the user's answer

}  // namespace game
