#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace game {

/// The words for what a player did with the objective.
struct TeamEventTexts : Behaviour, IComponent {
  static constexpr std::string_view RelationPlaceholder = "{relation}", NamePlaceholder = "{name}";
  LocalizedKey TemplateKindA, TemplateKindB;
  LocalizedKey WordTeam1, WordTeam2;   // for spectators: the side of the subject
  LocalizedKey WordFirst, WordSecond;  // for players: the own side, the other one
  LocalizedKey PointTaken;             // of a control point, which belongs to no side at first
  FIELDS(Behaviour, TemplateKindA, TemplateKindB, WordTeam1, WordTeam2, WordFirst, WordSecond, PointTaken)
};

// To the player who did it.
struct TeamObjectiveEvent : EcsEvent, SharedMarker {};
struct PlayerTookObjectiveEvent : TeamObjectiveEvent {};
struct PlayerDeliveredObjectiveEvent : TeamObjectiveEvent {};

/// Words that the server has for everybody.
struct BattleNewsComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

}  // namespace game
