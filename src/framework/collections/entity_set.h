#pragma once

#include "framework/framework.h"

namespace game {

class IEntity;

/// Holds entities in the order of adding. The set can change during an iteration: removed entities are skipped, added
/// entities are not visited.
class EntitySet {
 public:
  class Iterator;
  struct End {};

  EntitySet() = default;
  EntitySet(const EntitySet& other);
  EntitySet& operator=(const EntitySet&) = delete;

  bool Add(IEntity& entity);  // false if the set already has the entity
  bool Remove(IEntity& entity);
  bool Contains(const IEntity& entity) const { return Find(entity) != None; }

  std::size_t size() const { return places.size() - holes; }
  bool empty() const { return size() == 0; }
  IEntity& First() const;  // throws if the set is empty
  std::vector<IEntity*> ToList() const;

  Iterator begin() const;
  End end() const { return {}; }

 private:
  static constexpr std::uint32_t None = ~std::uint32_t{0};

  std::uint32_t Find(const IEntity& entity) const;
  void BuildIndex();
  void Enter(std::size_t place);
  void Leave(std::uint32_t place);

  std::vector<IEntity*> places;      // null where an entity was removed
  std::vector<std::uint32_t> index;  // hash table of places; empty for small sets
  std::uint32_t holes = 0;
  mutable std::uint32_t walks = 0;
};

class EntitySet::Iterator {
 public:
  using difference_type = std::ptrdiff_t;
  using value_type = IEntity;

  explicit Iterator(const EntitySet& set) : set(&set), end(set.places.size()) {
    ++set.walks;
    Skip();
  }
  Iterator(const Iterator& other) : set(other.set), at(other.at), end(other.end) { ++set->walks; }
  Iterator& operator=(const Iterator&) = delete;
  ~Iterator() { --set->walks; }

  IEntity& operator*() const { return *set->places[at]; }
  IEntity* operator->() const { return set->places[at]; }
  Iterator& operator++() {
    ++at;
    Skip();
    return *this;
  }
  bool operator==(End) const { return at >= end; }

 private:
  void Skip() {
    while (at < end && !set->places[at]) ++at;
  }
  const EntitySet* set;
  std::size_t at = 0, end;
};

inline EntitySet::Iterator EntitySet::begin() const { return Iterator(*this); }

}  // namespace game
