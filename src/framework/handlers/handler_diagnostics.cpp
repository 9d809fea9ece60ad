/*
 * Builds the message for a handler that was not called because a parameter found no node.
 * DescribeMissingNode picks the entities that the parameter could have come from, scores each with
 * Compare, and appends what the best one has, lacks or must lose. The source of the parameter
 * decides whether the targets, the previous entity or all entities are searched.
 */
#include "framework/handlers/handler_diagnostics.h"

#include "framework/engine/engine_parts.h"
#include "framework/entities/debug_text.h"

namespace game {
namespace {

struct Comparison {
  std::vector<const ClassInfo*> Has, Lacks, MustLose;
  int Score = 0;

  std::string ToText() const {
    std::string text;
    auto add = [&](std::string_view verb, const std::vector<const ClassInfo*>& types) {
      // Each part brings its own leading space or "and", so the text fits directly behind the name
      // of an entity.
      if (!types.empty())
        text += (text.empty() ? " " : " and ") + std::string(verb) + " " + DebugText::FormatList(types);
    };
    add("has", Has);
    add("lacks", Lacks);
    add("must not have", MustLose);
    return text;
  }
};

/// Compares the entity with the node of the parameter. `group` is the group that the parameter is joined by, or null.
Comparison Compare(const IEntity& entity, const HandlerArgument& argument, const IComponent* group) {
  Comparison result;
  for (const ClassInfo* type : argument.Description->RequiredTypes) {
    const IComponent* component = entity.TryGetComponent(*type);
    const bool isGroup = group && component && type == argument.GroupType;
    // Such a component is listed neither as present nor as lacking, and scores nothing.
    if (isGroup && component != group) continue;  // the entity belongs to another group
    (component ? result.Has : result.Lacks).push_back(type);
    // Membership in the right group counts double. If G and C are required, an entity with C in
    // that group scores 3, and one with C in another group scores 1. Excluded components do not
    // lower the score.
    if (component) result.Score += isGroup ? 2 : 1;
  }
  for (const ClassInfo* type : argument.Description->ExcludedTypes) {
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
  const IComponent* group = nullptr;
  const IEntity* closest = nullptr;
  Comparison best;
  auto consider = [&](const IEntity& entity) {
    if (IsSystemTarget(entity)) return;
    Comparison found = Compare(entity, argument, group);
    // The first entity is taken even with score 0. Among equal scores the earliest one stays.
    if (closest && found.Score <= best.Score) return;
    closest = &entity;
    best = std::move(found);
  };
  if (argument.FromTargets()) {
    for (const IEntity* target : targets) consider(*target);
  } else if (argument.Source == NodeSource::Self) {
    if (previous) consider(*previous);
  } else {
    if (argument.GroupType && previous && !IsSystemTarget(*previous)) {
      // The lambda above captures group by reference, so this has to be set before the entities
      // are considered. If it stays null, the group counts like an ordinary component.
      group = previous->TryGetComponent(*argument.GroupType);
      const std::string name(argument.GroupType->Name), start = previous->ToText();
      text += group ? " in the " + name + " of " + start : "; " + start + " lacks [" + name + "]";
    }
    for (auto& entity : EntityRoot::Current().Registry().AllEntities()) consider(*entity);
    // Among all entities, one without any required component would be an arbitrary pick. A target
    // or the previous entity is still named with score 0, because the event or the join did
    // involve it.
    if (best.Score == 0) return text;  // no entity is related to the node
  }
  return closest ? text + "; " + closest->ToText() + best.ToText() : text;
}

}  // namespace game
