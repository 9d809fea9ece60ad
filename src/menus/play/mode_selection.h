#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

/// The screen of the modes: it has a card for each.
class MenuScreenComponent : public Behaviour, public IComponent {
 public:
  Ref<Transform> Cards;
  FIELDS(Behaviour, Cards)

  bool Busy = false;  // nothing can be picked
};

/// A mode on that screen; it joins the mode's entity.
class ModeCard : public Behaviour, public IComponent {
 public:
  Ref<Text> Title;
  Ref<GameObject> Lock;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, Title, Lock, Icon)

  std::shared_ptr<IEntity> Screen;
  bool IsLeaving = false;  // it lasts until the end of the frame

  void Pick();
};

Ref<GameObject> ModeCardPrefab();
void BuildModeScreen(GameObject& screen);

struct ScreenPickEvent : EcsEvent {};  // to the screen and the mode

/// To a mode: the server picks it, for the leader of a party.
struct ConditionalPickEvent : EcsEvent, SharedMarker {
  std::shared_ptr<IEntity> Condition;  // none: nothing is picked
  std::shared_ptr<IEntity> Target;     // hears of it
  FIELDS(EcsEvent, Condition, Target)
};

// What the buttons of a party or a room send to their panel.

struct ActionRequestEvent : EcsEvent {};
struct SecondaryActionRequestEvent : EcsEvent {};
struct ActionShortcutEvent : EcsEvent {};
struct ChooseRequestEvent : EcsEvent {};
struct PendingIdRequestEvent : EcsEvent {};
struct ReopenRequestEvent : EcsEvent {};
struct ConfirmRequestEvent : EcsEvent {};
struct StateSevenRequestEvent : EcsEvent {};
struct ReopenClearRequestEvent : EcsEvent {};
struct StateMinus21RequestEvent : EcsEvent {};
struct GuardedOpenEvent : EcsEvent {};  // the list of rooms
struct CancelRequestEvent : EcsEvent {};

// What the server hears of them.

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
