/*
 * Implements the component functions of the system target by refusing them. Each override passes
 * the name of the requested class, or of the function called, to one helper that throws, so a
 * handler that treats the target as an ordinary entity fails at once.
 */
#include "framework/engine/system_target.h"

namespace game {
namespace {

// Because this never returns, the callers below need no return statement, even those that return a
// reference.
[[noreturn]] void Refuse(std::string_view what) {
  throw NotSupportedError("a system target has no components: " + std::string(what));
}

}  // namespace

// The last argument turns node matching off, so MatchesDescription accepts only an empty
// description.
SystemTarget::SystemTarget() : IEntityInternal(SharedId, "system target", false) {}

IComponent* SystemTarget::TryGetComponent(const ClassInfo& type) const { Refuse(type.Name); }
std::shared_ptr<IComponent> SystemTarget::CreateNewComponent(const ClassInfo& type, MakeComponent) {
  Refuse(type.Name);
}
void SystemTarget::AddComponent(std::shared_ptr<IComponent>) { Refuse("AddComponent was called"); }
void SystemTarget::ReplaceComponent(std::shared_ptr<IComponent>) { Refuse("ReplaceComponent was called"); }
std::shared_ptr<IComponent> SystemTarget::ShareComponent(const ClassInfo& type) const { Refuse(type.Name); }
// Even this question throws instead of answering false, so IEntity::IsInSameGroup also throws when
// a system target takes part.
bool SystemTarget::HasComponent(const ClassInfo& type) const { Refuse(type.Name); }
void SystemTarget::RemoveComponent(const ClassInfo& type) { Refuse(type.Name); }
void SystemTarget::Reset() { Refuse("Reset was called"); }
void SystemTarget::Delete() { Refuse("Delete was called"); }
void SystemTarget::AddComponentInternal(std::shared_ptr<IComponent>) { Refuse("AddComponentInternal was called"); }
void SystemTarget::OnComponentChanged(const ClassInfo& type) { Refuse(type.Name); }
void SystemTarget::AddListener(IEntityListener&) { Refuse("AddListener was called"); }
void SystemTarget::RemoveListener(IEntityListener&) { Refuse("RemoveListener was called"); }
IComponent& SystemTarget::AddSharedComponent(std::shared_ptr<IComponent>) { Refuse("AddSharedComponent was called"); }
std::shared_ptr<IComponent> SystemTarget::RemoveSharedComponent(const ClassInfo& type) { Refuse(type.Name); }

}  // namespace game
