#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/node.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the user, once his account is complete: what he is given may speak of any item.
struct AccountReadyMarker : PlainComponent {};
template <class Data>
struct ReadyUserWith : Node {
  Has<AccountReadyMarker> Ready;
  Has<Data> Its;
};

// One popup after the other.

struct ItemPopupClosedEvent : EcsEvent, SharedMarker {};  // or skipped
struct PopupUnskippableMarker : PlainComponent, SharedMarker {};

struct PopupStepEvent : EcsEvent, SharedMarker {};  // the next may come
struct PopupStartEvent : EcsEvent, SharedMarker {};
struct PopupReleasedEvent : EcsEvent {};

/// From the server, on the user: the popup of this key waits no longer.
struct PopupKeyEvent : EcsEvent, SharedMarker {
  std::int32_t Key = 0;
  FIELDS(EcsEvent, Key)
  bool Handled = false;
};
struct PopupKeyComponent : PlainComponent, SharedMarker {
  std::int32_t Key = 0;
  FIELDS(PlainComponent, Key)
};
struct PopupPendingMarker : PlainComponent, SharedMarker {};
struct PopupQueuedComponent : PlainComponent {  // its data came while another popup was open
  std::int32_t Value = 0;
};

/// On a popup: what waits for it is marked while it is open.
class PopupTargetComponent : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)

  std::shared_ptr<IEntity> Target;
};

}  // namespace game
