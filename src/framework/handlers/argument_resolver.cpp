/*
 * Finds the nodes for a handler's parameters by a depth-first search and gives the invocation one
 * set of values per call. Each parameter starts from its origin, the entity or list chosen before
 * it, and each complete path is appended to the values. The search state lives in members that are
 * reset before each search, so a resolver works on one invocation at a time. If no path is
 * complete, the invocation is cleared and the missing parameter may be reported.
 */
#include "framework/handlers/argument_resolver.h"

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

  // Shortcut for one target and one required node, without lists or paths. A target that does not
  // match goes on to the search, so that the mismatch can be reported.
  if (const HandlerArgument& only = arguments[0];
      arguments.size() == 1 && sentTo.size() == 1 && only.FromTargets() && !only.IsCollection && !only.IsOptional) {
    auto& target = Internal(*sentTo[0]);
    if (target.MatchesDescription(*only.Description)) return invocation.Prepare(&target.GetNode(*only.NodeInfo));
  }

  targets = sentTo;
  path.resize(arguments.size());
  values.clear(), lists.clear(), listNodes.clear();
  calls = 0, reached = 0, lastOrigin = nullptr;
  if (Expand(0, {})) return invocation.Prepare(calls, values, lists, listNodes);
  // Comes before the report, because that can throw.
  invocation.Clear();
  ReportMissing();
}

/// Goes on with the parameter at this depth; true when a complete combination was found.
bool ArgumentResolver::Expand(std::size_t depth, const Origin& origin) {
  const auto& arguments = handler->Signature.Arguments;
  if (depth == arguments.size()) {
    // Each call adds one value per parameter: two calls with three parameters give six values.
    values.insert(values.end(), path.begin(), path.end());
    ++calls;
    return true;
  }
  const HandlerArgument& argument = arguments[depth];
  if (argument.IsCollection) return ExpandList(argument, depth, origin);

  bool isFound = false, isCalled = false;
  ForEachEntity(argument, origin, [&](IEntityInternal& entity) {
    isFound = true;
    reached = std::max(reached, depth + 1);
    path[depth] = &entity.GetNode(*argument.NodeInfo);
    if (!Expand(depth + 1, {&entity})) return;
    // Only a second entity that leads to a complete combination is ambiguous; matches that fail at
    // a later parameter do not count. A marked parameter accepts them all.
    if (isCalled && !argument.Marked) ThrowAmbiguous(argument, origin);
    isCalled = true;
  });
  // An optional parameter becomes null only if no entity matched, not if a later parameter failed.
  if (isFound) return isCalled;
  if (!argument.IsOptional) {
    // Keeps the origin of the deepest failure for the report; failures at earlier parameters say
    // less.
    if (depth == reached) lastOrigin = origin.Entity;
    return false;
  }
  reached = std::max(reached, depth + 1);
  path[depth] = nullptr;
  return Expand(depth + 1, origin);  // the next one starts from the parameter before this one
}

bool ArgumentResolver::ExpandList(const HandlerArgument& argument, std::size_t depth, const Origin& origin) {
  // The nodes are collected before the search goes on, so they form one block: with 2 stored and 3
  // found, the list goes from 2 up to, but not including, 5.
  Invocation::List list{listNodes.size(), listNodes.size()};
  ForEachEntity(argument, origin,
                [&](IEntityInternal& entity) { listNodes.push_back(&entity.GetNode(*argument.NodeInfo)); });
  list.Last = listNodes.size();
  // The slot holds the index of the list, not the address of a node.
  path[depth] = reinterpret_cast<void*>(lists.size());
  lists.push_back(list);
  // An empty list counts as found too, so a collection never stops the search by itself.
  reached = std::max(reached, depth + 1);
  return Expand(depth + 1, {nullptr, list});
}

template <class Visit>
void ArgumentResolver::ForEachEntity(const HandlerArgument& argument, const Origin& origin, Visit&& visit) {
  auto tryEntity = [&](IEntity& entity) {
    if (Internal(entity).MatchesDescription(*argument.Description)) visit(Internal(entity));
  };
  if (argument.Source == NodeSource::Targets || (argument.Source == NodeSource::All && argument.AmongTargets)) {
    for (IEntity* target : targets) tryEntity(*target);
  } else if (argument.Source == NodeSource::All) {
    for (IEntity& entity : nodes.GetMatchingEntities(*argument.Description)) tryEntity(entity);
  } else if (origin.Entity) {
    ForEachJoined(argument, *origin.Entity, tryEntity);
  } else {
    std::vector<IEntity*> seen;  // members of one group lead to the same entities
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
  if (from.Id() == SystemTarget::SharedId) return;  // has no groups
  auto* group = static_cast<GroupComponent*>(from.TryGetComponent(*argument.GroupType));
  if (!group) return;
  // `from` is a member as well, so it can be found as its own partner.
  for (IEntity& member : group->MembersMatching(*argument.Description)) tryEntity(member);
}

void ArgumentResolver::ThrowAmbiguous(const HandlerArgument& argument, const Origin& origin) {
  std::string entities;
  // Repeats the walk and names all matching entities, also those that led to no complete
  // combination.
  ForEachEntity(argument, origin,
                [&](IEntityInternal& entity) { entities += (entities.empty() ? "" : ", ") + entity.ToText(); });
  throw AmbiguousNodeArgumentException(*handler, argument, entities);
}

/// The first parameter that found no node in any combination keeps the handler from being called.
void ArgumentResolver::ReportMissing() {
  const HandlerOptions& options = handler->Method.Options;
  // `reached` counts the parameters filled on the longest path: if it is 2, the one at index 2 is
  // missing.
  const HandlerArgument& missing =
      handler->Signature.Arguments[std::min(reached, handler->Signature.Arguments.size() - 1)];
  if (!options.Pinned && !options.LogMismatches && !missing.Pinned) return;
  std::string explanation = HandlerDiagnostics::DescribeMissingNode(*handler, missing, lastOrigin);
  if (options.Pinned || missing.Pinned) throw ArgumentResolutionException(explanation);
  Log::LoggerOf<ArgumentResolver>().Warn(explanation);
}

}  // namespace game
