#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/collider.h"
#include "ui/text/localization.h"

namespace game {

// Battles in which each side carries the other side's objective to its own base.

/// On the objective, from the server: its current position, also while a player carries it. The objective is in the
/// group of its side. If the group's key is its own id, it belongs to no side.
struct ObjectivePositionComponent : PlainComponent, SharedMarker {
  Vector3 Position;
  FIELDS(PlainComponent, Position)
};
/// On the objective's object, which moves to the objective's position.
struct ObjectiveZoneComponent : Behaviour, IComponent {
  Ref<BoxCollider> Zone;
  FIELDS(Behaviour, Zone)
};
/// On the objective: a light that shows its position.
struct ObjectiveIndicator : Behaviour, IComponent {
  Ref<GameObject> Indicator;
  FIELDS(Behaviour, Indicator)
};
/// On the objective: the side of the player who carries it, if it is another side. Arrives before ObjectiveTakenEvent.
struct ObjectiveHolderComponent : PlainComponent, SharedMarker {
  std::int64_t Side = 0;
  FIELDS(PlainComponent, Side)
};
/// The position where a side's objective starts.
struct BasePositionComponent : PlainComponent, SharedMarker {
  Vector3 Position;
  FIELDS(PlainComponent, Position)
};
/// On the battle display: texts for the status line.
struct ObjectiveMessagesComponent : Behaviour, IComponent {
  LocalizedKey A;  // the player's side can take the objective of the other side
  LocalizedKey B;  // another side carries an objective that does not belong to the player's side
  LocalizedKey C;  // the player's side carries the objective of the other side
  LocalizedKey D;  // the objective of the player's side was taken or dropped
  FIELDS(Behaviour, A, B, C, D)
};

// From the server, to the objective.
struct ObjectiveTakenEvent : EcsEvent, SharedMarker {};
struct ObjectiveDroppedEvent : EcsEvent, SharedMarker {};
struct ObjectiveDeliveredEvent : EcsEvent, SharedMarker {};
struct ObjectiveResetEvent : EcsEvent, SharedMarker {};  // back at its base, because the time was up
struct ObjectiveReturnedEvent : EcsEvent, SharedMarker {};

}  // namespace game
