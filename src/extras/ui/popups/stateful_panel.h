#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}

namespace game {

// States of a panel that sends a request and waits for the answer. `StateMachineComponent` changes the state.
struct PanelInputMarker : PlainComponent, SharedMarker {};
struct PanelWaitingMarker : PlainComponent, SharedMarker {};
struct PanelAcceptedMarker : PlainComponent, SharedMarker {};
struct PanelRefusedMarker : PlainComponent, SharedMarker {};
struct PanelClosedMarker : PlainComponent, SharedMarker {};

struct PanelClearInputEvent : EcsEvent {};

/// Shows the state of a panel. Its animator has a trigger for each state except the closed one.
class StatefulPanelView : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Input;
  FIELDS(Behaviour, Input)
};

}  // namespace game
