#include "framework/handlers/handler_diagnostics.h"

#include "framework/engine/engine_parts.h"
#include "framework/entities/debug_text.h"

namespace game {
namespace {

struct Closeness {
  int Score = 0;
  std::vector<const ClassInfo*> Has, Lacks;
};

Closeness Compare(const IEntity& entity, const NodeDescription& description, const GroupComponent* group) {
  Closeness result;
  for (const ClassInfo* type : description.RequiredTypes) {
    IComponent* component = entity.TryGetComponent(*type);
    if (!component) {
      result.Lacks.push_back(type);
    } else if (!group || type != &ClassOf(*group)) {
      result.Score += 1;
      result.Has.push_back(type);
    } else if (static_cast<GroupComponent*>(component)->Key == group->Key) {
      result.Score += 2;
      result.Has.push_back(type);
    }
  }
  return result;
}

}  // namespace

std::string HandlerDiagnostics::DescribeMissingNode(const Handler& handler, const HandlerArgument& argument,
                                                    const IEntity* previous) {
  std::string text = handler.Name + " found no " + std::string(argument.NodeInfo->NodeType->Name);
  const GroupComponent* group = nullptr;
  if (previous && argument.GroupType && previous->Id() != SystemTarget::SharedId) {
    group = static_cast<GroupComponent*>(previous->TryGetComponent(*argument.GroupType));
  }
  Closeness best;
  std::shared_ptr<IEntity> closest;
  for (auto& entity : EntityRoot::Current().Registry().AllEntities()) {
    if (entity->Id() == SystemTarget::SharedId) continue;
    Closeness found = Compare(*entity, *argument.Description, group);
    if (found.Score <= best.Score) continue;
    best = std::move(found);
    closest = entity;
  }
  if (closest) {
    text += "; closest is " + closest->ToText() + ", which has " + DebugText::FormatList(best.Has) + " and lacks " +
            DebugText::FormatList(best.Lacks);
  }
  return text;
}

}  // namespace game
