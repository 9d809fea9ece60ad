#include "framework/engine/argument_resolver.h"

#include "framework/engine/system_target.h"
#include "framework/exceptions.h"
#include "framework/group.h"
#include "framework/handlers/handler_diagnostics.h"
#include "framework/needs/log.h"

namespace game {

void ArgumentResolver::Resolve(Invocation& invocation, EntityRoot::Targets sentTo) {
  handler = &invocation.Handler();
  const auto& arguments = handler->Signature.Arguments;
  if (arguments.empty()) return invocation.Prepare(nullptr);

  if (handler->TakesOneTarget && sentTo.size() == 1) {
    Node* node = Internal(*sentTo[0]).TryGetNode(*arguments[0].NodeInfo, *arguments[0].Description);
    if (node) return invocation.Prepare(node);
  }

  targets = sentTo;
  path.resize(arguments.size());
  values.clear(), lists.clear(), listNodes.clear();
  calls = 0, reached = 0, missingFrom = nullptr;
  if (Expand(0, {})) return invocation.Prepare(calls, values, lists, listNodes);
  ReportMissing();  // if this throws, the invocation stays invalid, and the next send throws again
  invocation.Clear();
}

/// Finds nodes for the parameter at this depth and all later ones. Returns whether there is a complete combination.
bool ArgumentResolver::Expand(std::size_t depth, const Origin& origin) {
  const auto& arguments = handler->Signature.Arguments;
  if (depth == arguments.size()) {
    values.insert(values.end(), path.begin(), path.end());
    ++calls;
    return true;
  }
  const HandlerArgument& argument = arguments[depth];
  if (argument.IsCollection) return ExpandList(argument, depth, origin);

  bool isFound = false, isCalled = false;
  ForEachNode(argument, origin, [&](Node& node) {
    isFound = true;
    Reach(depth + 1);
    path[depth] = &node;
    if (!Expand(depth + 1, {node.Entity})) return;
    if (isCalled && !argument.Marked) ThrowAmbiguous(argument, origin);
    isCalled = true;
  });
  if (isFound) return isCalled;
  if (!argument.IsOptional) {
    if (depth == reached && !missingFrom) missingFrom = origin.First(listNodes);
    return false;
  }
  Reach(depth + 1);
  path[depth] = nullptr;
  return Expand(depth + 1, origin);  // a parameter after a missing optional node starts from the same origin
}

bool ArgumentResolver::ExpandList(const HandlerArgument& argument, std::size_t depth, const Origin& origin) {
  Invocation::List list{listNodes.size(), listNodes.size()};
  ForEachNode(argument, origin, [&](Node& node) { listNodes.push_back(&node); });
  list.Last = listNodes.size();
  path[depth] = reinterpret_cast<void*>(lists.size());
  lists.push_back(list);
  Reach(depth + 1);
  return Expand(depth + 1, {nullptr, list});
}

void ArgumentResolver::Reach(std::size_t depth) {
  if (depth <= reached) return;
  reached = depth;
  missingFrom = nullptr;
}

template <class Visit>
void ArgumentResolver::ForEachNode(const HandlerArgument& argument, const Origin& origin, Visit&& visit) {
  auto tryEntity = [&](IEntity& entity) {
    if (Node* node = Internal(entity).TryGetNode(*argument.NodeInfo, *argument.Description)) visit(*node);
  };
  if (argument.Source == NodeSource::Targets || (argument.Source == NodeSource::All && argument.AmongTargets)) {
    for (IEntity* target : targets) tryEntity(*target);
  } else if (argument.Source == NodeSource::All) {
    for (IEntity& entity : nodes.GetMatchingEntities(*argument.Description)) tryEntity(entity);
  } else if (origin.Entity) {
    ForEachJoined(argument, *origin.Entity, tryEntity);
  } else {
    std::vector<IEntity*> seen;  // different members of one group lead to the same entities
    for (std::size_t i = origin.Nodes.First; i < origin.Nodes.Last; ++i) {
      ForEachJoined(argument, *listNodes[i]->Entity, [&](IEntity& entity) {
        if (std::find(seen.begin(), seen.end(), &entity) != seen.end()) return;
        seen.push_back(&entity);
        tryEntity(entity);
      });
    }
  }
}

template <class Visit>
void ArgumentResolver::ForEachJoined(const HandlerArgument& argument, IEntity& from, Visit&& visit) {
  auto tryEntity = [&](IEntity& entity) {
    if (!argument.AmongTargets || std::find(targets.begin(), targets.end(), &entity) != targets.end()) visit(entity);
  };
  if (argument.Source == NodeSource::Self) return tryEntity(from);
  if (from.Id() == SystemTarget::SharedId) return;  // the shared system target has no groups
  auto* group = static_cast<GroupComponent*>(from.TryGetComponent(*argument.GroupType));
  if (!group) return;
  for (IEntity& member : group->MembersMatching(*argument.Description)) tryEntity(member);
}

void ArgumentResolver::ThrowAmbiguous(const HandlerArgument& argument, const Origin& origin) {
  std::string entities;
  ForEachNode(argument, origin, [&](Node& node) { entities += (entities.empty() ? "" : ", ") + node.ToText(); });
  throw AmbiguousNodeArgumentException(*handler, argument, entities);
}

/// Reports the first parameter that found no node in any combination, because the handler is not called.
void ArgumentResolver::ReportMissing() {
  if (!handler->ReportsMissing) return;
  const auto& arguments = handler->Signature.Arguments;
  const HandlerArgument& missing = arguments[std::min(reached, arguments.size() - 1)];
  const HandlerOptions& options = handler->Method.Options;
  if (!options.Pinned && !options.LogMismatches && !missing.Pinned) return;
  std::string explanation = HandlerDiagnostics::DescribeMissingNode(*handler, missing, missingFrom, targets);
  if (options.Pinned || missing.Pinned) throw ArgumentResolutionException(explanation);
  Log::LoggerOf<ArgumentResolver>().Warn(explanation);
}

}  // namespace game
