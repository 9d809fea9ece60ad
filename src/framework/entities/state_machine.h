#pragma once

#include "framework/entities/entity_internal.h"

namespace game {

/// Switches an entity between states. A state is a node class: the machine adds the components that the node class
/// requires, and removes those of the other states. These components need REGISTER in their .cpp, because the machine
/// creates them.
class EntityStateMachine {
 public:
  template <class N>
  void AddState() {
    AddState(NodeClassOf<N>());
  }  // throws DuplicateStateException
  template <class N>
  N& ChangeState() {
    return static_cast<N&>(ChangeState(ClassOf<N>()));
  }
  Node& ChangeState(const ClassInfo& state);  // returns the state's node; throws UnknownStateException
  void Init(IEntity& entity);

 private:
  struct FreeNode {  // frees only the memory, because nodes have no destructors
    void operator()(Node* node) const { ::operator delete(node); }
  };
  struct EntityState {
    const NodeClassInfo* Info;
    std::unique_ptr<Node, FreeNode> StateNode;
    const NodeDescription::Types& ComponentTypes() const { return Info->Description->RequiredTypes; }
  };
  void AddState(const NodeClassInfo& info);
  void ExitState(const EntityState& next);
  void EnterState(EntityState& next);

  std::shared_ptr<IEntity> entity;
  OrderedMap<const ClassInfo*, EntityState> states;  // by node class
  EntityState* current = nullptr;
};

/// Holds the state machine of its entity.
class StateMachineComponent : public PlainComponent, public IAttachHook {
 public:
  EntityStateMachine Machine;
  void OnAttach(IEntity& entity) override { Machine.Init(entity); }
};

}  // namespace game
