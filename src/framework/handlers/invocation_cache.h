#pragma once

#include "framework/collections/flat_map.h"
#include "framework/engine/entity_root.h"
#include "framework/handlers/invocation.h"

namespace game {

class FrameworkFactory;

struct InvocationKey {
  const Handler* To = nullptr;
  const IEntity *First = nullptr, *Second = nullptr;  // in the order of the targets, which is that of the nodes
  bool operator==(const InvocationKey&) const = default;
};
inline std::uint64_t HashOf(const InvocationKey& key) {
  return HashOf(key.To) * 31 ^ HashOf(key.First) ^ HashOf(key.Second) * 17;
}

/// Keeps the invocations for one or two targets, which are most of them.
class InvocationCache {
 public:
  explicit InvocationCache(FrameworkFactory& factory) : factory(factory) {}

  /// Current and ready to run, or to be prepared: then nobody else uses it.
  Invocation& GetInvocation(Handler& handler, EntityRoot::Targets targets);
  void Forget(IEntityInternal& entity);

  static bool IsSwitchedOff;  // for tests: every send resolves anew

 private:
  FrameworkFactory& factory;
  FlatMap<InvocationKey, Invocation*> entries;
};

}  // namespace game
