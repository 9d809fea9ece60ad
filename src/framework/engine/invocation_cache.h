#pragma once

#include "framework/collections/flat_map.h"
#include "framework/engine/entity_root.h"
#include "framework/handlers/invocation.h"

namespace game {

class FrameworkFactory;

struct InvocationKey {
  const Handler* To = nullptr;
  // In the order of the targets, which decides the order of the nodes.
  const IEntity *First = nullptr, *Second = nullptr;
  bool operator==(const InvocationKey&) const = default;
};
inline std::uint64_t HashOf(const InvocationKey& key) {
  return HashOf(key.To) * 31 ^ HashOf(key.First) ^ HashOf(key.Second) * 17;
}

/// Caches the invocations for one or two targets, which are the most frequent ones.
class InvocationCache {
 public:
  explicit InvocationCache(FrameworkFactory& factory) : factory(factory) {}

  /// Returns an invocation that is valid, or that can be prepared because no running send uses it.
  Invocation& GetInvocation(Handler& handler, EntityRoot::Targets targets);
  void Forget(IEntityInternal& entity);

  static bool IsSwitchedOff;  // for tests: every send finds its nodes again

 private:
  FrameworkFactory& factory;
  FlatMap<InvocationKey, Invocation*> entries;
};

}  // namespace game
