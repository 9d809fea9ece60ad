#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace game {

/// Texts for messages about players and objectives.
struct TeamEventTexts : Behaviour, IComponent {
  static constexpr std::string_view RelationPlaceholder = "{relation}", NamePlaceholder = "{name}";
  LocalizedKey TemplateKindA, TemplateKindB;
  LocalizedKey WordTeam1, WordTeam2;   // for spectators: the names of the sides
  LocalizedKey WordFirst, WordSecond;  // for players: the player's own side, the other side
  LocalizedKey PointTaken;             // for a control point, which belongs to no side at first
  FIELDS(Behaviour, TemplateKindA, TemplateKindB, WordTeam1, WordTeam2, WordFirst, WordSecond, PointTaken)
};

// To the player who took or delivered the objective.
struct TeamObjectiveEvent : EcsEvent, SharedMarker {};
struct PlayerTookObjectiveEvent : TeamObjectiveEvent {};
struct PlayerDeliveredObjectiveEvent : TeamObjectiveEvent {};

/// On any entity, from the server: a finished text for all players.
struct BattleNewsComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

}  // namespace game
