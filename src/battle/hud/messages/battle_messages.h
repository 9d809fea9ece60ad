#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/contacts.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

/// On the display: what the feed says about losses.
struct BattleMessageTemplates : Behaviour, IComponent {
  static constexpr std::string_view RelationPlaceholder = "{side}", NamePlaceholder = "{name}";
  LocalizedKey MarkedCollision, Fall, DeepFall, Explosion, Left, Collision;  // how a vehicle was lost
  LocalizedKey Relation;
  LocalizedKey SecondSide, FirstSide, SamePlayer, OtherPlayer;
  FIELDS(Behaviour, MarkedCollision, Fall, DeepFall, Explosion, Left, Collision, Relation, SecondSide, FirstSide,
         SamePlayer, OtherPlayer)
};

void AddBattleMessageTemplates(GameObject& feed);

/// Why a vehicle was lost, when nobody shot it. To its player, from the server.
struct VehicleLostEvent : EcsEvent, SharedMarker {};
struct CollisionLossEvent : VehicleLostEvent {};
struct FallLossEvent : VehicleLostEvent {
  bool IsDeep = false;
  FIELDS(VehicleLostEvent, IsDeep)
};
struct ExplosionLossEvent : VehicleLostEvent {};
struct LeftLossEvent : VehicleLostEvent {};
struct CauseMarker : PlainComponent, SharedMarker {};  // on the player: his own side ran into him

/// Something happened that is only told by whose side it was. To a player, from the server.
struct SideNoticeEvent : EcsEvent, SharedMarker {};

// Ready texts. To the display, or on entities that the server shares.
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
