#pragma once

#include "framework/engine/entity_root.h"

namespace game {

struct IClearable {
  virtual ~IClearable() = default;
  virtual void Clear() = 0;
};

/// Lends objects until the next Clear, then reuses them.
template <class T>
class RecyclingPool : public IClearable {
 public:
  using ResetAction = void (*)(T& item);
  explicit RecyclingPool(ResetAction reset = nullptr) : reset(reset) {}

  T& Take() {
    if (taken == items.size()) items.push_back(std::make_unique<T>());
    return *items[taken++];
  }
  void Clear() override {
    if (reset) {
      for (std::size_t i = 0; i < taken; ++i) reset(*items[i]);
    }
    taken = 0;
    if (items.size() > capacity) items.resize(capacity);
  }
  void SetCapacity(std::size_t count) { capacity = count; }  // number of objects that Clear keeps

 private:
  std::vector<std::unique_ptr<T>> items;
  std::size_t taken = 0, capacity = 100;
  ResetAction reset;
};

/// Base of classes with pools. The pools are cleared after each processing step of the network client.
class EngineListener : public IEngineObserver {
 public:
  EngineListener();  // registers itself with the engine service
  virtual ~EngineListener();
  EngineListener(const EngineListener&) = delete;

  template <class T>
  RecyclingPool<T>& CreatePool(typename RecyclingPool<T>::ResetAction reset = nullptr) {
    auto pool = std::make_unique<RecyclingPool<T>>(reset);
    auto& made = *pool;
    pools.push_back(std::move(pool));
    return made;
  }

  void Begin() override {}
  void End() override { ForEachClear(); }
  void ForEachClear();

 private:
  std::vector<std::unique_ptr<IClearable>> pools;
};

}  // namespace game
