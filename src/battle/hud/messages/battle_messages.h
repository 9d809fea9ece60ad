#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/contacts.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

/// On the battle display: texts for the news feed about vehicles that were lost.
struct BattleMessageTemplates : Behaviour, IComponent {
  static constexpr std::string_view RelationPlaceholder = "{side}", NamePlaceholder = "{name}";
  LocalizedKey MarkedCollision, Fall, DeepFall, Explosion, Left, Collision;  // by the cause of the loss
  LocalizedKey Relation;
  LocalizedKey SecondSide, FirstSide, SamePlayer, OtherPlayer;
  FIELDS(Behaviour, MarkedCollision, Fall, DeepFall, Explosion, Left, Collision, Relation, SecondSide, FirstSide,
         SamePlayer, OtherPlayer)
};

void AddBattleMessageTemplates(GameObject& feed);

/// To a player, from the server: the player's vehicle was lost without an enemy's shot.
struct VehicleLostEvent : EcsEvent, SharedMarker {};
struct CollisionLossEvent : VehicleLostEvent {};
struct FallLossEvent : VehicleLostEvent {
  bool IsDeep = false;
  FIELDS(VehicleLostEvent, IsDeep)
};
struct ExplosionLossEvent : VehicleLostEvent {};
struct LeftLossEvent : VehicleLostEvent {};
// On the player: a vehicle of the player's own side caused the collision.
struct CauseMarker : PlainComponent, SharedMarker {};

/// To a player, from the server: posts a notice that only names the player's side.
struct SideNoticeEvent : EcsEvent, SharedMarker {};

// On any entity, from the server: finished texts for the news feed.
struct BattleNoticeText : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};
struct BattleWarningText : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};
struct BattleHintText : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

}  // namespace game
