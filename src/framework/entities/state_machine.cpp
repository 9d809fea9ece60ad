#include "framework/entities/state_machine.h"

#include "framework/exceptions.h"

namespace game {

void EntityStateMachine::Init(IEntity& driven) {
  entity = driven.Share();
  for (auto& [type, state] : states) state.StateNode->Entity = &driven;
}

void EntityStateMachine::AddState(const NodeClassInfo& info) {
  if (states.Contains(info.NodeType)) throw DuplicateStateException(*info.NodeType);
  EntityState& state = states.Add(info.NodeType, {&info, {info.Make(), {}}});
  state.StateNode->Entity = entity.get();
}

Node& EntityStateMachine::ChangeState(const ClassInfo& type) {
  EntityState* next = states.Find(&type);
  if (!next) throw UnknownStateException(type);
  if (!entity) ThrowNullReference("entity of a state machine");
  if (next != current) {
    current = nullptr;  // if the change fails, the entity is in none of the states
    ExitState(*next);
    current = next;  // set first, because handlers can request the next change
    try {
      EnterState(*next);
    } catch (...) {
      current = nullptr;
      throw;
    }
  }
  for (const ClassInfo* component : next->ComponentTypes()) {  // other code may have replaced or removed components
    next->Info->SetComponentField(*next->StateNode, *component, entity->TryGetComponent(*component));
  }
  return *next->StateNode;
}

void EntityStateMachine::ExitState(const EntityState& next) {
  // Components that the next state keeps, or that were already removed.
  std::set<const ClassInfo*> settled(next.ComponentTypes().begin(), next.ComponentTypes().end());
  for (auto& [type, state] : states) {
    for (const ClassInfo* component : state.ComponentTypes()) {
      if (entity->HasComponent(*component) && settled.insert(component).second) entity->RemoveComponent(*component);
    }
  }
}

void EntityStateMachine::EnterState(EntityState& next) {
  for (const ClassInfo* type : next.ComponentTypes()) {
    if (current != &next) return;  // a handler has changed the state again
    if (IComponent* present = entity->TryGetComponent(*type)) {
      next.Info->SetComponentField(*next.StateNode, *type, present);
    } else {
      std::shared_ptr<IComponent> component = entity->CreateNewComponent(*type);
      next.Info->SetComponentField(*next.StateNode, *type, component.get());
      entity->AddComponent(std::move(component));
    }
  }
}

}  // namespace game
