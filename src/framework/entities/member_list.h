#pragma once

#include "framework/group.h"
#include "framework/system.h"

namespace game {

struct MemberEntityList : PlainComponent {
  std::vector<std::shared_ptr<IEntity>> Entities;  // in the order in which they were built
};
struct MemberPathList : PlainComponent {
  std::vector<std::string> Paths;  // configuration paths of the members to build
  FIELDS(PlainComponent, Paths)
};
class MemberGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct MembersBuiltEvent : EcsEvent {};

struct MemberListNode : Node {
  Has<MemberEntityList> EntityList;
  Has<MemberPathList> PathList;
};

void BuildMemberEntities(IEngine& engine, MemberListNode& node, const ClassInfo& templateType);
/// Makes one entity for each path of the node, lets them join the node's group, and sends MembersBuiltEvent to it.
template <class Template>
void BuildMemberEntities(IEngine& engine, MemberListNode& node) {
  BuildMemberEntities(engine, node, ClassOf<Template>());
}

}  // namespace game
