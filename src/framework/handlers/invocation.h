#pragma once

#include "framework/handlers/handler.h"

namespace game {

/// The prepared calls of one handler for certain targets. The event is no part of them: several sends can use them at
/// once, also one inside the other.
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

  void Clear() { stamp = handler->Version, count = 0; }  // current, and calls nobody
  void Prepare(void* value);                             // one call with one node, or without nodes
  void Prepare(unsigned calls, std::span<void* const> values, std::span<const List> lists,
               std::span<Node* const> nodes);
  void Run(EcsEvent& event) const;

  // A send that is under way holds its invocations: nobody prepares or frees them meanwhile.
  unsigned Holds = 0;
  // Kept ones know their targets, and those of frame events their place in the list.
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
