#pragma once

#include "framework/component.h"
#include "framework/entities/state_machine.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/color.h"
#include "ui/looks/ui_surface.h"

namespace game {

// Markers above vehicles, and the states that control their visibility. Each marker is an entity in its vehicle's
// group.

/// On the canvas in the world: the prefab of the markers above vehicles.
struct FollowerCanvas : Behaviour, IComponent {
  Ref<GameObject> FollowerPrefab;  // has a ScreenFollower and an enable-scoped EntityBehaviour
  FIELDS(Behaviour, FollowerPrefab)
};
struct FollowerColorsComponent : Behaviour, IComponent {
  Color Primary = UiSurface::Foe, Secondary = UiSurface::Friend;
  FIELDS(Behaviour, Primary, Secondary)
};
/// On the prefab of the markers: the distance up to which they are visible.
struct FollowerRangeComponent : Behaviour, IComponent {
  float SqrRange = 100 * 100;  // the squared distance, in square metres
  FIELDS(Behaviour, SqrRange)
};

// Every marker is in one of these states.
struct FollowerReleasedState : PlainComponent {};  // fades out, then the marker is destroyed
struct FollowerInRangeState : PlainComponent {};
struct FollowerOutOfRangeState : PlainComponent {};
struct FollowerDetachedState : PlainComponent {};  // the marker keeps its current look
struct FollowerStateMachineComponent : StateMachineComponent {};

/// On a vehicle that has a marker.
struct FollowedMarker : PlainComponent {};
/// On a vehicle in a battle without sides: its marker has the second colour, so that it stands out.
struct StandoutMarker : PlainComponent, SharedMarker {};

/// To a vehicle, from the server: the markers of all other vehicles keep their current look.
struct FollowerFocusEvent : EcsEvent, SharedMarker {};
/// To the battle, from the server: ends the effect of FollowerFocusEvent.
struct FollowerFocusEndedEvent : EcsEvent, SharedMarker {};

}  // namespace game
