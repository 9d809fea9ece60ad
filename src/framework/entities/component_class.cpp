/*
 * Examines a component class once, on its first sample, and keeps the result for the life of the
 * process.
 */
#include "framework/entities/component_class.h"

#include "framework/group.h"

namespace game {

const ComponentClass& ComponentClass::Of(const ClassInfo& type, IComponent& sample) {
  // The vector holds pointers, so references returned earlier stay valid when it grows.
  static auto& known = *new std::vector<std::unique_ptr<ComponentClass>>;  // by ClassInfo::Index
  if (known.size() <= type.Index) known.resize(type.Index + 1);
  auto& found = known[type.Index];
  if (!found) {
    found = std::make_unique<ComponentClass>();
    found->IsGroup = type.Is(ClassOf<GroupComponent>());
    found->KnowsOwner = type.Is(ClassOf<EcsComponent>());
    found->IsTolerant = type.Is(ClassOf<TolerantComponentMarker>());
    // These offsets serve all later objects, so the sample's own class must be exactly `type`.
    found->attach = DistanceTo<IAttachHook>(sample);
    found->replace = DistanceTo<IReplaceHook>(sample);
    found->detach = DistanceTo<IDetachHook>(sample);
  }
  return *found;
}

}  // namespace game
