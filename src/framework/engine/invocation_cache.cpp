/*
 * Keeps invocations for repeated sends of a handler to the same one or two targets. Each entry is
 * also listed in its target entities, so that Forget can find and release it without a search.
 */
#include "framework/engine/invocation_cache.h"

#include "framework/engine/framework_factory.h"
#include "framework/engine/system_target.h"

namespace game {

bool InvocationCache::IsSwitchedOff = false;

Invocation& InvocationCache::GetInvocation(Handler& handler, EntityRoot::Targets targets) {
  auto canBeForgotten = [](IEntity* target) { return target->Id() != SystemTarget::SharedId && target->IsAlive(); };
  bool isSimple = handler.TakesOneTarget || handler.Signature.Arguments.empty();  // resolving is as fast as the look-up
  if (isSimple || IsSwitchedOff || targets.empty() || targets.size() > 2 ||
      !std::all_of(targets.begin(), targets.end(), canBeForgotten)) {
    return factory.TakeInvocation(handler);
  }
  InvocationKey key{&handler, targets[0], targets.size() > 1 ? targets[1] : nullptr};
  Invocation*& entry = entries[key];
  if (!entry) {
    entry = &factory.TakeInvocation(handler);
    entry->IsKept = true;
    entry->First = targets[0];
    Internal(*targets[0]).CachedInvocations.push_back(entry);
    if (key.Second) entry->Second = targets[1];
    // A target given twice is listed once, so that Forget releases the invocation only once.
    if (key.Second && key.Second != key.First) Internal(*targets[1]).CachedInvocations.push_back(entry);
  }
  // An outdated entry can be prepared again only if no send holds it. During a nested send it is
  // left alone and a temporary invocation is used.
  return entry->IsCurrent() || entry->Holds == 0 ? *entry : factory.TakeInvocation(handler);
}

void InvocationCache::Forget(IEntityInternal& entity) {
  for (Invocation* invocation : std::exchange(entity.CachedInvocations, {})) {
    entries.Remove({&invocation->Handler(), invocation->First, invocation->Second});
    IEntity* other = invocation->First == &entity ? invocation->Second : invocation->First;
    // Otherwise the other target would keep a pointer to a released invocation.
    if (other && other != &entity) std::erase(Internal(*other).CachedInvocations, invocation);
    factory.ReleaseInvocation(*invocation);
  }
}

}  // namespace game
