#pragma once

#include "framework/engine/entity_root.h"
#include "framework/handlers/invocation.h"
#include "framework/nodes/node_index.h"

namespace game {

/// Finds the nodes of a handler's parameters: every combination becomes a call.
class ArgumentResolver {
 public:
  explicit ArgumentResolver(NodeIndex& nodes) : nodes(nodes) {}

  /// Prepares the invocation; without a combination it calls nobody. Throws when a pinned parameter finds nothing, and
  /// when a parameter for one node finds two.
  void Resolve(Invocation& invocation, EntityRoot::Targets targets);

 private:
  /// What a joined parameter starts from: the entity of the one before it, or those of its collection.
  struct Origin {
    IEntity* Entity = nullptr;
    Invocation::List Nodes = {};
    const IEntity* First(const std::vector<Node*>& listed) const {
      return Entity || Nodes.First == Nodes.Last ? Entity : listed[Nodes.First]->Entity;
    }
  };
  bool Expand(std::size_t depth, const Origin& origin);
  bool ExpandList(const HandlerArgument& argument, std::size_t depth, const Origin& origin);
  void Reach(std::size_t depth);
  template <class Visit>
  void ForEachNode(const HandlerArgument& argument, const Origin& origin, Visit&& visit);
  template <class Visit>
  void ForEachJoined(const HandlerArgument& argument, IEntity& from, Visit&& visit);
  [[noreturn]] void ThrowAmbiguous(const HandlerArgument& argument, const Origin& origin);
  void ReportMissing();

  NodeIndex& nodes;

  // The handler that is being resolved; nothing calls back meanwhile.
  Handler* handler = nullptr;
  EntityRoot::Targets targets;
  std::vector<void*> path, values;  // of the current combination, of all calls
  std::vector<Invocation::List> lists;
  std::vector<Node*> listNodes;
  unsigned calls = 0;
  std::size_t reached = 0;               // parameters that found a node in some combination
  const IEntity* missingFrom = nullptr;  // what the parameter that found none started from, the first time
};

}  // namespace game
