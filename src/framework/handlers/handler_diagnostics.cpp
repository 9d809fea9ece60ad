#include "framework/handlers/handler_diagnostics.h"

#include "framework/engine/engine_parts.h"
#include "framework/entities/debug_text.h"

namespace game {
namespace {

struct Comparison {
  std::vector<const ClassInfo*> Has, Lacks, MustLose;

  std::string ToText() const {
    std::string text;
    auto add = [&](std::string_view verb, const std::vector<const ClassInfo*>& types) {
      if (!types.empty())
        text += (text.empty() ? " " : " and ") + std::string(verb) + " " + DebugText::FormatList(types);
    };
    add("has", Has);
    add("lacks", Lacks);
    add("must not have", MustLose);
    return text;
  }
};

Comparison Compare(const IEntity& entity, const NodeDescription& description) {
  Comparison result;
  for (const ClassInfo* type : description.RequiredTypes) {
    (entity.TryGetComponent(*type) ? result.Has : result.Lacks).push_back(type);
  }
  for (const ClassInfo* type : description.ExcludedTypes) {
    if (entity.TryGetComponent(*type)) result.MustLose.push_back(type);
  }
  return result;
}

bool IsSystemTarget(const IEntity& entity) { return entity.Id() == SystemTarget::SharedId; }

std::string DescribeCall(const Handler& handler, std::span<IEntity* const> targets) {
  std::string text = handler.Name + " is not called for " + std::string(handler.EventType.Name);
  std::string_view separator = " on ";
  for (const IEntity* target : targets) {
    if (IsSystemTarget(*target)) continue;
    text += std::string(separator) + target->ToText();
    separator = ", ";
  }
  return text;
}

}  // namespace

std::string HandlerDiagnostics::DescribeMissingNode(const Handler& handler, const HandlerArgument& argument,
                                                    const IEntity* previous, std::span<IEntity* const> targets) {
  std::string text = DescribeCall(handler, targets) + ": no " + std::string(argument.NodeInfo->NodeType->Name);
  const IEntity* closest = nullptr;
  Comparison best;
  auto consider = [&](const IEntity& entity) {
    if (IsSystemTarget(entity)) return;
    Comparison found = Compare(entity, *argument.Description);
    if (closest && found.Has.size() <= best.Has.size()) return;
    closest = &entity;
    best = std::move(found);
  };
  if (argument.FromTargets()) {
    for (const IEntity* target : targets) consider(*target);
  } else if (argument.Source == NodeSource::All) {
    for (auto& entity : EntityRoot::Current().Registry().AllEntities()) consider(*entity);
    if (best.Has.empty()) return text;  // the entity is not related to the node
  } else if (previous && !IsSystemTarget(*previous)) {
    if (argument.Source == NodeSource::Self) {
      consider(*previous);
    } else if (auto* group = static_cast<GroupComponent*>(previous->TryGetComponent(*argument.GroupType))) {
      text += " in the " + std::string(argument.GroupType->Name) + " of " + previous->ToText();
      for (const IEntity& member : group->Members) consider(member);
    } else {
      return text + "; " + previous->ToText() + " lacks [" + std::string(argument.GroupType->Name) + "]";
    }
  }
  return closest ? text + "; " + closest->ToText() + best.ToText() : text;
}

}  // namespace game
