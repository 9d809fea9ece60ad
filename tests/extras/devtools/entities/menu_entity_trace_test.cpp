/*
 * Sends navigation events to entities with and without the traced marker and compares the log.
 * Adding and removing the marker are logged too, so one traced entity leaves four lines.
 */
#include "extras/devtools/entities/menu_entity_trace.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "menus/rooms/room_choice.h"
#include "platform/core/testing.h"
#include "ui/lists/selection_events.h"

namespace game {
namespace {

struct MenuEntityTrace : testing::Test, NavigationWorld {
  MenuEntityTrace() : NavigationWorld({"EntityTraceSystem"}) {}
};

TEST_F(MenuEntityTrace, OnlyTracedEntitiesAreLogged) {
  // Lines left from setting up the world would break the exact match at the end.
  LogLines().clear();
  // This entity has no marker, so its selection must not show up.
  Send(RowSelectedEvent(), With());
  IEntity& room = With(TracedMarker());
  Send(RowSelectedEvent(), room);
  Send(RoomLeaveEvent(), room);
  room.RemoveComponentOf<TracedMarker>();
  std::vector<std::string> lines;
  for (const LogLine& line : LogLines()) lines.push_back(line.Text);
  using testing::StartsWith;
  EXPECT_THAT(lines, ElementsAre(StartsWith("Added: "), StartsWith("Selected: "),
                                 testing::AllOf(StartsWith("Left: "), testing::EndsWith(User.ToText())),
                                 StartsWith("Removed: ")));
}

}  // namespace
}  // namespace game
