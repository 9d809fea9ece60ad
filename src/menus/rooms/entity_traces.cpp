/*
 * Logs what happens to entities that carry `TracedMarker`, and works out whether all members of a
 * room reach its required level. The two systems share no state. The level check sends one event
 * type at two levels: the room's handler sends a fresh query to each member, and the member's
 * handler compares that player's level with the room's.
 */
#include "menus/rooms/entity_traces.h"

#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/rooms/room_choice.h"
#include "model/items/item_components.h"
#include "model/rooms/room_components.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/entity_looks.h"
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
  // The event's target is the room; the user is looked up separately, so that the line can name
  // both, as in "Joined: (room) by (user)".
  void TraceJoin(RoomJoinEvent&, TracedNode& room, TheUser user) { Trace("Joined: ", room, *user); }
  void TraceLeave(RoomLeaveEvent&, TracedNode& room, TheUser user) { Trace("Left: ", room, *user); }

 private:
  static void Trace(std::string_view label, const Node& node) {
    Debug::Log(FormatText("{0}{1}", label, node.Entity->ToText()));
  }
  static void Trace(std::string_view label, const Node& first, const Node& second) {
    Debug::Log(FormatText("{0}{1} by {2}", label, first.Entity->ToText(), second.Entity->ToText()));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, EntityTraceSystem);

class MemberCheckSystem : public EntityLookup {
 public:
  struct RoomNode : NodeWith<RequiredLevelComponent> {
    Has<RoomGroupComponent> Group;
  };
  struct MemberNode : NodeWith<RoomMemberComponent> {
    Has<RoomGroupComponent> Group;
  };

  MemberCheckSystem() {
    On<&MemberCheckSystem::CheckAll>();
    On<&MemberCheckSystem::Answer>();
  }

  // Each member gets a query of its own, so one member's answer cannot leak into the next. The
  // query is answered before the call returns, which is why `Answer` can be read on the next line.
  // A room without members passes.
  void CheckAll(MemberCheckEvent& event, RoomNode&, Joined<RoomGroupComponent, NodeList<MemberNode>> members) {
    bool result = true;
    for (MemberNode& member : members) {
      MemberCheckEvent query;
      ScheduleEventOnNode(query, member);
      // The loop goes on after a failure, so the log shows the answer of every member.
      result = result && query.Answer;
      Debug::Log(FormatText("Member check: {0} {1} {2}", member.Entity->ToText(), query.Answer, result));
    }
    event.Answer = result;
  }

  void Answer(MemberCheckEvent& query, MemberNode& member, Joined<RoomGroupComponent, RoomNode> room) {
    const auto* level = EntityLooks::Find<LevelComponent>(member.Its->UserId);
    // Without a known level the answer keeps its default, false, and the whole room fails. A level
    // equal to the required one passes.
    if (level) query.Answer = level->Level >= room->Its->Level;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, MemberCheckSystem);

}  // namespace

REGISTER(TracedMarker);
REGISTER(RequiredLevelComponent);

}  // namespace game
