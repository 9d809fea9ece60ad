/*
 * Defines an event type for each developer command, with the arguments of the command as its
 * fields. A handler in dev_commands.cpp creates the event, fills it from the typed line and
 * schedules it on the entity of the session. The command table there sets the order of the typed
 * words, whatever the order of the fields here.
 */
#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

// Events that console commands send to the server, which checks the developer's rights. The comment next to each event
// is the name of its command.
namespace game {

// The usage texts of the commands and `ArgumentWords` of the console repeat these names, so a new
// currency must be added there to be shown and completed.
enum class DevCurrency : std::uint8_t { Primary, Secondary };
NAMES(DevCurrency, Primary, Secondary)
enum class DevBattleMode : std::uint8_t { Teams, Duel };
NAMES(DevBattleMode, Teams, Duel)
enum class DevSide : std::uint8_t { None, First, Second };
NAMES(DevSide, None, First, Second)

struct DevCommandEvent01 : EcsEvent, SharedMarker {  // points.add
  std::int32_t Points = 0;
  FIELDS(EcsEvent, Points)
};
struct DevCommandEvent02 : EcsEvent, SharedMarker {  // money.add
  DevCurrency Currency{};
  std::int32_t Amount = 0;
  FIELDS(EcsEvent, Currency, Amount)
};
struct DevCommandEvent03 : EcsEvent, SharedMarker {};  // tutorial.reset
struct DevCommandEvent04 : EcsEvent, SharedMarker {    // user.ban
  // The duration is text too: it is passed on as typed, not read as a number here.
  std::string User, Duration, Reason;
  FIELDS(EcsEvent, User, Duration, Reason)
};
struct DevCommandEvent05 : EcsEvent, SharedMarker {  // item.give
  std::string Item;
  FIELDS(EcsEvent, Item)
};
struct DevCommandEvent06 : EcsEvent, SharedMarker {  // level.set
  std::int32_t Level = 0;
  FIELDS(EcsEvent, Level)
};
struct DevCommandEvent07 : EcsEvent, SharedMarker {  // battle.bots
  std::int32_t Count = 0;
  FIELDS(EcsEvent, Count)
};
struct DevCommandEvent08 : EcsEvent, SharedMarker {  // user.kick
  std::string User;
  FIELDS(EcsEvent, User)
};
struct DevCommandEvent09 : EcsEvent, SharedMarker {  // battle.time
  std::int32_t Seconds = 0;
  FIELDS(EcsEvent, Seconds)
};
struct DevCommandEvent10 : EcsEvent, SharedMarker {  // battle.mode
  DevBattleMode Mode{};
  FIELDS(EcsEvent, Mode)
};
struct DevCommandEvent11 : EcsEvent, SharedMarker {  // battle.side
  DevSide Side{};
  FIELDS(EcsEvent, Side)
};
struct DevCommandEvent12 : EcsEvent, SharedMarker {  // user.rename
  std::string User, NewName;
  FIELDS(EcsEvent, User, NewName)
};
struct DevCommandEvent13 : EcsEvent, SharedMarker {  // announce
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct DevCommandEvent14 : EcsEvent, SharedMarker {  // item.experience
  // Typed the other way round: "item.experience 7 500" sets ItemId to 7 and Experience to 500.
  std::int64_t Experience = 0, ItemId = 0;
  FIELDS(EcsEvent, Experience, ItemId)
};
struct DevCommandEvent15 : EcsEvent, SharedMarker {};  // battle.finish
struct DevCommandEvent16 : EcsEvent, SharedMarker {    // money.take
  std::int32_t Amount = 0;
  DevCurrency Currency{};
  FIELDS(EcsEvent, Amount, Currency)
};

}  // namespace game
