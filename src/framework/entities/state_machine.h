#pragma once

#include "framework/entities/entity_internal.h"

namespace game {

/// Switches an entity between sets of components. A state is a node class: the entity has the components that it
/// requires while it is in that state, and those of the machine's other states are taken off. REGISTER stands in the
/// .cpp of each such component, since the machine makes them.
class EntityStateMachine {
 public:
  template <class N>
  void AddState() {
    AddState(NodeClassOf<N>());
  }  // DuplicateStateException
  template <class N>
  N& ChangeState() {
    return static_cast<N&>(ChangeState(ClassOf<N>()));
  }
  Node& ChangeState(const ClassInfo& state);  // UnknownStateException; gives the state's node
  void Init(IEntity& entity);

 private:
  struct FreeNode {  // nodes have no destructors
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

/// Carries a state machine that drives its entity.
class StateMachineComponent : public PlainComponent, public IAttachHook {
 public:
  EntityStateMachine Machine;
  void OnAttach(IEntity& entity) override { Machine.Init(entity); }
};

}  // namespace game
