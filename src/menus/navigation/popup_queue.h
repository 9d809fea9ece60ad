#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/node.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the user once the account is complete. From then on, data about the user can refer to any item.
struct AccountReadyMarker : PlainComponent {};
template <class Data>
struct ReadyUserWith : Node {
  Has<AccountReadyMarker> Ready;
  Has<Data> Its;
};

// Components and events for popups that open one after the other.

struct ItemPopupClosedEvent : EcsEvent, SharedMarker {};  // also sent if the popup was skipped
struct PopupUnskippableMarker : PlainComponent, SharedMarker {};

struct PopupStepEvent : EcsEvent, SharedMarker {};  // the next popup can open
struct PopupStartEvent : EcsEvent, SharedMarker {};
struct PopupReleasedEvent : EcsEvent {};

/// From the server, on the user: releases the popup with this key.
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
struct PopupQueuedComponent : PlainComponent {  // on the user: data for a popup arrived while another popup was open
  std::int32_t Value = 0;
};

/// On a popup: the entity that waits for the popup is marked while the popup is open.
class PopupTargetComponent : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)

  std::shared_ptr<IEntity> Target;
};

}  // namespace game
