#pragma once

// Node classes, and the parameters that handlers take after their event.

#include "framework/component.h"
#include "framework/nodes/node_description.h"

namespace game {

/// Base of node classes, which are typed views of one entity. A node class may only have fields of type Has and Lacks.
struct Node {
  IEntity* Entity = nullptr;

  std::string ToText() const;
  bool operator==(const Node& other) const { return Entity == other.Entity; }
};

struct NodeClassInfo;

/// Base of Has and Lacks. Its constructor tells the framework what the node class requires.
class ComponentField {
 protected:
  ComponentField(const ClassInfo& type, bool excluded) {
    if (recorder) Record(type, excluded);
  }

  IComponent* Component = nullptr;  // set and updated by the entity

 private:
  friend struct NodeClassInfo;
  friend const NodeClassInfo& DescribeNode(const ClassInfo& type, Node* (*make)());
  void Record(const ClassInfo& type, bool excluded);
  static struct NodeRecorder* recorder;
};

/// Requires that the entity has the component.
template <class T>
struct Has : ComponentField {
  Has() : ComponentField(ClassOf<T>(), false) {}
  T* operator->() const {
    if (!Component) ThrowNullReference("component of a node");
    return static_cast<T*>(Component);
  }
  T& operator*() const { return *operator->(); }
};
/// Requires that the entity does not have the component.
template <class T>
struct Lacks : ComponentField {
  Lacks() : ComponentField(ClassOf<T>(), true) {}
};

/// Describes a node class.
struct NodeClassInfo {
  struct Field {
    const ClassInfo* Type;
    std::size_t Offset;  // of the field, in the node
  };

  const ClassInfo* NodeType;
  Node* (*Make)();
  std::vector<Field> ComponentFields;
  const NodeDescription* Description;
  unsigned Index;  // index in every entity's table of nodes

  static IComponent*& ComponentIn(Node& node, const Field& field) {
    return reinterpret_cast<ComponentField*>(reinterpret_cast<char*>(&node) + field.Offset)->Component;
  }
  void SetComponentField(Node& node, const ClassInfo& type, IComponent* component) const;
};
const NodeClassInfo& DescribeNode(const ClassInfo& type, Node* (*make)());

template <class N>
Node* MakeNode() {
  return new N;
}
template <class N>
const NodeClassInfo& NodeClassOf() {
  static_assert(std::is_base_of_v<Node, N>, "a node class derives from Node");
  static_assert(std::is_trivially_destructible_v<N>, "a node class has Has and Lacks fields only");
  static const NodeClassInfo& info = DescribeNode(ClassOf<N>(), &MakeNode<N>);
  return info;
}

// Parameters

enum class NodeSource : std::uint8_t {
  Targets,  // the entities that the event was sent to
  All,      // all matching entities
  Group,    // the group of the previous parameter's entity
  Self,     // the entity of the previous parameter
};

/// Describes a parameter of a handler: which nodes it takes, and from where.
struct HandlerArgument {
  const NodeClassInfo* NodeInfo;
  const ClassInfo* GroupType = nullptr;
  NodeSource Source = NodeSource::Targets;
  bool AmongTargets = false, IsCollection = false, IsOptional = false;
  bool Marked = false;                           // one call for each node
  bool Pinned = false;                           // throws if there is no node
  const NodeDescription* Description = nullptr;  // of the node class; for component events, also requires the groups

  bool FromTargets() const { return Source == NodeSource::Targets || AmongTargets; }
  std::string ToText() const;
};

/// Holds a node or null.
template <class N>
struct Optional {
  static HandlerArgument Describe() { return {.NodeInfo = &NodeClassOf<N>(), .IsOptional = true}; }
  explicit operator bool() const { return Value != nullptr; }
  N* operator->() const {
    if (!Value) ThrowNullReference("optional node");
    return static_cast<N*>(static_cast<Node*>(Value));
  }
  N& operator*() const { return *operator->(); }

  void* Value = nullptr;
};
template <class N>
struct Single : Optional<N> {
  static HandlerArgument Describe() { return {.NodeInfo = &NodeClassOf<N>()}; }
};

/// Iterates over nodes of one class.
template <class N>
struct NodeIterator {
  using difference_type = std::ptrdiff_t;
  using value_type = N;
  N& operator*() const { return static_cast<N&>(**At); }
  N* operator->() const { return static_cast<N*>(*At); }
  NodeIterator& operator++() { return ++At, *this; }
  NodeIterator operator++(int) { return {At++}; }
  bool operator==(const NodeIterator&) const = default;
  Node* const* At = nullptr;
};

/// Holds all matching nodes, also if there are none. Valid only during the call.
template <class N>
struct NodeList {
  static HandlerArgument Describe() { return {.NodeInfo = &NodeClassOf<N>(), .IsCollection = true}; }
  std::span<Node* const> Nodes() const { return *static_cast<const std::span<Node* const>*>(Value); }
  NodeIterator<N> begin() const { return {Nodes().data()}; }
  NodeIterator<N> end() const { return {Nodes().data() + Nodes().size()}; }
  std::size_t size() const { return Nodes().size(); }
  bool empty() const { return Nodes().empty(); }
  N& operator[](std::ptrdiff_t index) const { return static_cast<N&>(*platform::At(Nodes(), index)); }

  void* Value = nullptr;
};

template <class P>
using ValueOf = std::conditional_t<std::is_base_of_v<Node, P>, Single<P>, P>;
template <class P, auto Field, auto Setting>
struct With : ValueOf<P> {
  static HandlerArgument Describe() {
    auto argument = ValueOf<P>::Describe();
    argument.*Field = Setting;
    return argument;
  }
};

// Wrappers for a parameter N, Optional<N> or NodeList<N>: Joined<VehicleGroupComponent, NodeList<WheelNode>>.
template <class P>
struct All : With<P, &HandlerArgument::Source, NodeSource::All> {};  // all matching entities
template <class P>
struct Self : With<P, &HandlerArgument::Source, NodeSource::Self> {};  // the entity of the previous parameter
template <class G, class P>
struct Joined : With<P, &HandlerArgument::Source, NodeSource::Group> {  // members of the previous entity's group
  static HandlerArgument Describe() {
    auto argument = Joined::With::Describe();
    argument.GroupType = &ClassOf<G>();
    return argument;
  }
};
template <class P>
struct AmongTargets : With<P, &HandlerArgument::AmongTargets, true> {};  // joined entities that are also event targets
template <class P>
struct Each : With<P, &HandlerArgument::Marked, true> {};  // one call for each node
template <class P>
struct Pinned : With<P, &HandlerArgument::Pinned, true> {};  // throws if there is no node

/// Requires only the component T. For example, `NodeWith<NameTextComponent>& named` gives `named.Its->Text`.
template <class T>
struct NodeWith : Node {
  Has<T> Its;
};

/// Converts a prepared value to the type of the handler's parameter.
template <class P>
struct Parameter : P {
  static P Read(void* value) {
    P parameter;
    parameter.Value = value;
    return parameter;
  }
};
template <class N>
struct Parameter<N&> : Single<N> {
  static N& Read(void* value) { return static_cast<N&>(*static_cast<Node*>(value)); }
};

}  // namespace game
