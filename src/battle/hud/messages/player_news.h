#pragma once

#include "battle/hud/messages/message_feed.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace game {

/// What the feed says about players. The places are {name}, {count}, {subject}, {object} and {number}.
struct HudMessageTemplates : Behaviour, IComponent {
  LocalizedKey InBattle, Joined, Left, Away, Streak;
  LocalizedKey NoLeader, Leader;  // the second with the place {0}
  LocalizedKey Destroyed;         // of two players
  FIELDS(Behaviour, InBattle, Joined, Left, Away, Streak, NoLeader, Leader, Destroyed)
};

/// Tells a player about another one.
struct NameRecord : EcsEvent {
  int Icon = 0;
  std::uint8_t Team = 0;
  std::int64_t EntityId = 0;
  std::string Name;
  FIELDS(EcsEvent, Icon, Team, EntityId, Name)
};

// From the server, to the player.

struct PlayerAwayEvent : EcsEvent, SharedMarker {};
struct StreakComponent : PlainComponent, SharedMarker {
  int Count = 0;
  FIELDS(PlainComponent, Count)
};
struct StreakChangedEvent : EcsEvent, SharedMarker {};
struct BattleLeaderEvent : EcsEvent, SharedMarker {
  std::string Name;  // empty: nobody leads
  FIELDS(EcsEvent, Name)
};
/// A text for the feed, as it stands.
struct HudTextComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

/// On the entity of the templates: the feed beside them.
struct NameWrapperComponent : PlainComponent {
  Ref<HudMessageFeed> Feed;
};

}  // namespace game
