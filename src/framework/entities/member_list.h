#pragma once

#include "framework/group.h"
#include "framework/system.h"

namespace game {

struct MemberEntityList : PlainComponent {
  std::vector<std::shared_ptr<IEntity>> Entities;  // in the order of creation
};
struct MemberPathList : PlainComponent {
  std::vector<std::string> Paths;  // configuration paths of the members to create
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
/// Creates an entity for each path of the node, adds the entities to the node's group, and sends MembersBuiltEvent to
/// the node.
template <class Template>
void BuildMemberEntities(IEngine& engine, MemberListNode& node) {
  BuildMemberEntities(engine, node, ClassOf<Template>());
}

}  // namespace game
