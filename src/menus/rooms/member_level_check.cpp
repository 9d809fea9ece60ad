/*
 * Answers whether every member of a room reaches the room's required level. The room's handler
 * queries its members one by one and joins the answers; the member's handler does the comparison,
 * finding the room through their common group.
 */
#include "menus/rooms/member_level_check.h"

#include "framework/system.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/rooms/room_components.h"

namespace game {
namespace {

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

  void CheckAll(MemberCheckEvent& event, RoomNode&, Joined<RoomGroupComponent, NodeList<MemberNode>> members) {
    // True for a room without members; one failing member turns it false for good.
    bool result = true;
    for (MemberNode& member : members) {
      MemberCheckEvent query;
      ScheduleEventOnNode(query, member);
      result = result && query.Answer;
      Debug::Log(FormatText("Level check (member, passed, all passed): {0} {1} {2}", member.Entity->ToText(),
                            query.Answer, result));
    }
    event.Answer = result;
  }

  void Answer(MemberCheckEvent& query, MemberNode& member, Joined<RoomGroupComponent, RoomNode> room) {
    const auto* level = EntityLooks::Find<LevelComponent>(member.Its->UserId);
    // If no level is found, the query keeps its default, false, so an unknown level counts as too
    // low.
    if (level) query.Answer = level->Level >= room->Its->Level;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, MemberCheckSystem);

}  // namespace

REGISTER(RequiredLevelComponent);

}  // namespace game
