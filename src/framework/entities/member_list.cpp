/*
 * Creates the entities that a node lists by path, reusing the node's MemberGroup if it has one,
 * and schedules the event after the last member is in place.
 */
#include "framework/entities/member_list.h"

namespace game {

REGISTER(MemberGroup);

void BuildMemberEntities(IEngine& engine, MemberListNode& node, const ClassInfo& templateType) {
  MemberGroup* group = node.Entity->TryGetComponentOf<MemberGroup>();
  if (!group) group = &node.Entity->AddOwnGroup<MemberGroup>();
  node.EntityList->Entities.clear();
  // Loops over a copy, so that changing Paths during creation cannot invalidate the iteration.
  for (const std::string& path : std::vector(node.PathList->Paths)) {
    IEntity& member = engine.CreateEntityFromTemplateType(templateType, path);
    group->AddTo(member);
    node.EntityList->Entities.push_back(member.Share());
  }
  engine.ScheduleEventOfTypeOnNode<MembersBuiltEvent>(node);
}

}  // namespace game
