#include "framework/component.h"

#include "framework/entities/entity_internal.h"

namespace game {

void EcsComponent::NotifyChanged() {
  if (Owner && Owner->HasComponent(ClassOf(*this))) Owner->OnComponentChanged(ClassOf(*this));
}

void EcsComponent::OnAttach(IEntity& entity) { Owner = &Internal(entity); }
void EcsComponent::OnReplace(IEntity& entity) { Owner = &Internal(entity); }
void EcsComponent::OnDetach(IEntity&) { Owner = nullptr; }
void EcsComponent::Forget(const IEntity& deleted) {
  if (Owner == &deleted) Owner = nullptr;
}

}  // namespace game
