#include "services/boot/engine_state.h"

#include "framework/engine/engine.h"

namespace game {
namespace {

void Attach(const std::vector<Ref<IComponent>>& components, IEntity& entity) {
  for (const Ref<IComponent>& component : components) {
    Internal(entity).AddComponentInternal(KeepBehaviour(Ref<Object>(component.Slot()), &*component));
  }
}

}  // namespace

bool EngineState::IsRunning() { return Exists() && Engine->IsRunning(); }

void EngineState::AttachComponents(const Ref<GameObject>& object, IEntity& entity) {
  Attach(object->GetComponents<IComponent>(), entity);
}

void EngineState::AttachComponentsInChildren(const Ref<GameObject>& object, IEntity& entity) {
  Attach(object->GetComponentsInChildren<IComponent>(!object->ActiveInHierarchy()), entity);
}

void EngineState::WithEngine(const std::function<void(IEngine&)>& use) {
  if (!Exists()) return Debug::LogError("The entity framework has not been started");
  use(EntityRoot::Current().GetEngine().GetEngine());
}

}  // namespace game
