#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace platform {
class Animator;
}  // namespace platform

namespace game {

/// On the menu's entity: follow-ups are wanted.
struct RelayFlagComponent : PlainComponent {
  bool Enabled = true;
  FIELDS(PlainComponent, Enabled)
};

// From buttons.
struct DeferredRelayHomeAndRelayCEvent : EcsEvent {};
struct MenuNavigationOpenPlayersEvent : EcsEvent {};

/// Two objects of the menu whose entities live as long as the menu's own, whether they are shown or not.
class ScreenParts : public Behaviour {
 public:
  Ref<GameObject> PartsRoot, BoundChild;  // each with an `EntityBehaviour`
  Ref<GameObject> Container;              // of what is shown about a room; may be none
  FIELDS(Behaviour, PartsRoot, BoundChild, Container)
};
struct ScreenBoundMarker : PlainComponent {};

/// Lights up while a notice holds a reward.
class NoticeIndicator : public Behaviour, public IComponent {
 public:
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Animator)
};

/// Adds the parts: the indicator, and a way to the other players that gives way to a note while there is a room.
Ref<ScreenParts> BuildScreenParts(GameObject& parent);

}  // namespace game
