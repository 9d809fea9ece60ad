#pragma once

#include "framework/handlers/handler.h"

namespace game {

/// The prepared calls of a handler for certain targets. The event is not included, so several sends can use the calls
/// at the same time, even nested ones.
class Invocation {
 public:
  struct List {  // the nodes of a collection parameter
    std::size_t First, Last;
  };

  explicit Invocation(game::Handler& handler) : handler(&handler) {}
  ~Invocation();
  Invocation(const Invocation&) = delete;

  void Reset(game::Handler& to) { handler = &to, stamp = Never, count = 0, First = Second = nullptr, IsKept = false; }
  game::Handler& Handler() const { return *handler; }
  bool IsCurrent() const { return stamp == handler->Version; }
  bool HasCalls() const { return count > 0; }

  void Clear() { stamp = handler->Version, count = 0; }  // valid, but without calls
  void Prepare(void* value);                             // one call with one node or without nodes
  void Prepare(unsigned calls, std::span<void* const> values, std::span<const List> lists,
               std::span<Node* const> nodes);
  void Run(EcsEvent& event) const;

  // Number of running sends that use the invocation. Until they end, it is not prepared again or freed.
  unsigned Holds = 0;
  // Kept invocations are reused. They store their targets, and for frame events also their place in the list.
  bool IsKept = false;
  unsigned Place = 0;
  IEntity *First = nullptr, *Second = nullptr;

 private:
  static constexpr std::uint64_t Never = ~std::uint64_t{0};

  void RunChecked(EcsEvent& event, void* const* values) const;
  void Reserve(std::size_t words);

  game::Handler* handler;
  std::uint64_t stamp = Never;
  unsigned count = 0, capacity = 2;
  void* few[2] = {};
  void** block = few;
};

}  // namespace game
