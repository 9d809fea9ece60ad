#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/collider.h"
#include "ui/text/localization.h"

namespace game {

// Battles in which each side carries the other one's objective to its own base.

/// On the objective, from the server: where it is now, also while somebody carries it. It belongs to a side, or to
/// nobody when the group's key is its own id.
struct ObjectivePositionComponent : PlainComponent, SharedMarker {
  Vector3 Position;
  FIELDS(PlainComponent, Position)
};
/// On the objective's object, which goes to that place.
struct ObjectiveZoneComponent : Behaviour, IComponent {
  Ref<BoxCollider> Zone;
  FIELDS(Behaviour, Zone)
};
/// On the objective: shows where it stands or lies.
struct ObjectiveIndicator : Behaviour, IComponent {
  Ref<GameObject> Indicator;
  FIELDS(Behaviour, Indicator)
};
/// The side of who carries it, if that is another key than the objective's own. Comes before the event.
struct ObjectiveHolderComponent : PlainComponent, SharedMarker {
  std::int64_t Side = 0;
  FIELDS(PlainComponent, Side)
};
/// Where a side's objective is at home.
struct BasePositionComponent : PlainComponent, SharedMarker {
  Vector3 Position;
  FIELDS(PlainComponent, Position)
};
/// On the display: what the status line says.
struct ObjectiveMessagesComponent : Behaviour, IComponent {
  LocalizedKey A, B, C, D;  // theirs can be taken; it is away; we have it; ours is in danger
  FIELDS(Behaviour, A, B, C, D)
};

// From the server, to the objective.
struct ObjectiveTakenEvent : EcsEvent, SharedMarker {};
struct ObjectiveDroppedEvent : EcsEvent, SharedMarker {};
struct ObjectiveDeliveredEvent : EcsEvent, SharedMarker {};
struct ObjectiveResetEvent : EcsEvent, SharedMarker {};  // back at home, as the time was up
struct ObjectiveReturnedEvent : EcsEvent, SharedMarker {};

}  // namespace game
