/*
 * Writes a log line when an entity with TracedMarker appears, disappears, is selected or closed,
 * and when the user joins or leaves it as a room. Each handler chooses a label and passes its
 * nodes to one of the two Trace overloads, which add the text of the entities. The handlers keep
 * no state and change no entity, so they do not depend on each other's order.
 */
#include "extras/devtools/entities/menu_entity_trace.h"

#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/rooms/room_choice.h"
#include "ui/lists/selection_events.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

class EntityTraceSystem : public EntityLookup {
 public:
  using TracedNode = NodeWith<TracedMarker>;

  EntityTraceSystem() {
    On<&EntityTraceSystem::TraceAdded>();
    On<&EntityTraceSystem::TraceRemoved>();
    On<&EntityTraceSystem::TraceSelected>();
    On<&EntityTraceSystem::TraceClosed>();
    On<&EntityTraceSystem::TraceJoin>();
    On<&EntityTraceSystem::TraceLeave>();
  }

  void TraceAdded(ComponentAddedEvent&, TracedNode& node) { Trace("Added: ", node); }
  void TraceRemoved(ComponentRemovedEvent&, TracedNode& node) { Trace("Removed: ", node); }
  void TraceSelected(RowSelectedEvent&, TracedNode& node) { Trace("Selected: ", node); }
  void TraceClosed(PopupClosedEvent&, TracedNode& node) { Trace("Closed: ", node); }
  void TraceJoin(RoomJoinEvent&, TracedNode& room, TheUser user) { Trace("Joined: ", room, *user); }
  void TraceLeave(RoomLeaveEvent&, TracedNode& room, TheUser user) { Trace("Left: ", room, *user); }

 private:
  static void Trace(std::string_view label, const Node& node) {
    Debug::Log(FormatText("{0}{1}", label, node.Entity->ToText()));
  }
  // With the label "Left: ", a room whose text is R and a user whose text is U, the line is "Left:
  // R by U".
  static void Trace(std::string_view label, const Node& first, const Node& second) {
    Debug::Log(FormatText("{0}{1} by {2}", label, first.Entity->ToText(), second.Entity->ToText()));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, EntityTraceSystem);

}  // namespace

REGISTER(TracedMarker);

}  // namespace game
