/*
 * Stores the components of a server entity in a plain list that holds at most one component of
 * each class. Lookups go through one search by class, and adding, replacing and removing build on
 * it. Classes marked as tolerant let a repeated add or a needless remove pass silently, where
 * others throw.
 */
#include "framework/exceptions.h"
#include "net/server/game_server.h"

namespace game {

static auto Place(auto& components, const ClassInfo& type) {
  // Compares the exact class, so a component is not found by its base class.
  return std::find_if(components.begin(), components.end(), [&](auto& c) { return &ClassOf(*c) == &type; });
}

NodeDescription::Types ServerEntity::ComponentTypes() const {
  NodeDescription::Types types;
  for (auto& component : components) types.push_back(&ClassOf(*component));
  return types;
}

IComponent* ServerEntity::TryGetComponent(const ClassInfo& type) const {
  auto found = Place(components, type);
  return found == components.end() ? nullptr : found->get();
}

ComponentPointer ServerEntity::ShareComponent(const ClassInfo& type) const {
  auto found = Place(components, type);
  if (found == components.end()) throw ComponentNotFoundException(*this, type);
  return *found;
}

ComponentPointer ServerEntity::CreateNewComponent(const ClassInfo& type, MakeComponent make) {
  if (make) return ComponentPointer(make());
  std::shared_ptr<Described> made(type.Create());
  // The class's own factory returns a general object, so the cast checks that it really is a
  // component.
  if (auto component = std::dynamic_pointer_cast<IComponent>(made)) return component;
  ThrowInvalidCast(type.Rtti, typeid(IComponent));
}

static bool IsTolerant(const ClassInfo& type) { return type.Is(ClassOf<TolerantComponentMarker>()); }

void ServerEntity::AddComponent(ComponentPointer component) {
  if (!component) ThrowNullReference("component");
  const ClassInfo& type = ClassOf(*component);
  if (HasComponent(type) && IsTolerant(type)) return;
  if (HasComponent(type)) throw ComponentAlreadyPresentException(*this, type);
  components.push_back(std::move(component));
}

void ServerEntity::ReplaceComponent(ComponentPointer component) {
  if (!component) ThrowNullReference("component");
  auto found = Place(components, ClassOf(*component));
  if (found == components.end()) throw ComponentNotFoundException(*this, ClassOf(*component));
  *found = std::move(component);
}

void ServerEntity::RemoveComponent(const ClassInfo& type) { RemoveSharedComponent(type); }

IComponent& ServerEntity::AddSharedComponent(ComponentPointer component) {
  AddComponent(component);
  // Looked up again, because for a tolerant class the entity may have kept its earlier component
  // instead of this one.
  return *TryGetComponent(ClassOf(*component));
}

ComponentPointer ServerEntity::RemoveSharedComponent(const ClassInfo& type) {
  if (!HasComponent(type) && IsTolerant(type)) return nullptr;
  // Throws if the component is missing, and holds it so that it outlives the erase.
  ComponentPointer component = ShareComponent(type);
  components.erase(Place(components, type));
  return component;
}

}  // namespace game
