#pragma once

#include "framework/engine/entity_root.h"
#include "framework/handlers/invocation.h"
#include "framework/nodes/node_index.h"

namespace game {

/// Finds the nodes for the parameters of a handler. Each combination of nodes becomes a call.
class ArgumentResolver {
 public:
  explicit ArgumentResolver(NodeIndex& nodes) : nodes(nodes) {}

  /// Prepares the invocation, which has no calls if no combination of nodes is complete. Throws if a pinned parameter
  /// has no node, or if a parameter for one node has two.
  void Resolve(Invocation& invocation, EntityRoot::Targets targets);

 private:
  /// The start of a joined parameter: the entity of the parameter before it, or the entities of a collection.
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

  // The handler that is being resolved. Its parameters are resolved without calling other code.
  Handler* handler = nullptr;
  EntityRoot::Targets targets;
  std::vector<void*> path, values;  // nodes of the current combination, and of all calls
  std::vector<Invocation::List> lists;
  std::vector<Node*> listNodes;
  unsigned calls = 0;
  std::size_t reached = 0;               // number of parameters that found a node in some combination
  const IEntity* missingFrom = nullptr;  // entity from which the first missing parameter started
};

}  // namespace game
