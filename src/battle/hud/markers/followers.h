#pragma once

#include "framework/component.h"
#include "framework/entities/state_machine.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/color.h"
#include "ui/looks/ui_surface.h"

namespace game {

// Markers above vehicles: what makes them, and when they show. Each is an entity in its vehicle's group.

/// On the canvas in the world: where they hang, and what they are made of.
struct FollowerCanvas : Behaviour, IComponent {
  Ref<GameObject> FollowerPrefab;  // with a ScreenFollower and an enable-scoped EntityBehaviour
  FIELDS(Behaviour, FollowerPrefab)
};
struct FollowerColorsComponent : Behaviour, IComponent {
  Color Primary = UiSurface::Foe, Secondary = UiSurface::Friend;
  FIELDS(Behaviour, Primary, Secondary)
};
/// On their prefab: from how far away they are seen.
struct FollowerRangeComponent : Behaviour, IComponent {
  float SqrRange = 100 * 100;  // square metres
  FIELDS(Behaviour, SqrRange)
};

// One of these is on every follower.
struct FollowerReleasedState : PlainComponent {};  // fades out and is gone
struct FollowerInRangeState : PlainComponent {};
struct FollowerOutOfRangeState : PlainComponent {};
struct FollowerDetachedState : PlainComponent {};  // stays as it looks
struct FollowerStateMachineComponent : StateMachineComponent {};

/// On a vehicle that has its marker.
struct FollowedMarker : PlainComponent {};
/// On a vehicle without a side that stands out: its marker takes the second colour.
struct StandoutMarker : PlainComponent, SharedMarker {};

/// From the server, to a vehicle: the markers of all others stay as they look.
struct FollowerFocusEvent : EcsEvent, SharedMarker {};
/// To the battle: all markers live again.
struct FollowerFocusEndedEvent : EcsEvent, SharedMarker {};

}  // namespace game
