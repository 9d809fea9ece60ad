#pragma once

#include "battle/hud/messages/message_feed.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace game {

/// Texts for the news feed about players. The placeholders are {name}, {count}, {subject}, {object} and {number}.
struct HudMessageTemplates : Behaviour, IComponent {
  LocalizedKey InBattle, Joined, Left, Away, Streak;
  LocalizedKey NoLeader, Leader;  // `Leader` has the placeholder {0}
  LocalizedKey Destroyed;         // {subject} has destroyed {object}
  FIELDS(Behaviour, InBattle, Joined, Left, Away, Streak, NoLeader, Leader, Destroyed)
};

/// To a player: the data of another player, for a message about both of them.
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
  std::string Name;  // empty if there is no leader
  FIELDS(EcsEvent, Name)
};
/// On any entity, from the server: a finished text for the news feed.
struct HudTextComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

/// On the entity with the texts: the news feed on the same object.
struct NameWrapperComponent : PlainComponent {
  Ref<HudMessageFeed> Feed;
};

}  // namespace game
