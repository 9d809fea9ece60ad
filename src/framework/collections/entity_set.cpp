/*
 * Stores entity pointers in adding order and finds them by a backward scan or, in larger sets,
 * through a hash table of their positions. Removal leaves a null hole, so positions stay valid for
 * running iterators, and holes are cleaned up only when none is running.
 */
#include "framework/collections/entity_set.h"

#include "framework/collections/flat_map.h"

namespace game {
namespace {

constexpr std::size_t FewPlaces = 16;  // smaller sets are searched without an index

std::size_t Home(const IEntity* entity, std::size_t slots) {
  // The mask needs `slots` to be a power of two.
  return (HashOf(entity) * 0x9E3779B97F4A7C15u >> 32) & (slots - 1);
}

}  // namespace

EntitySet::EntitySet(const EntitySet& other) {
  for (IEntity& entity : other) Add(entity);
}

std::uint32_t EntitySet::Find(const IEntity& entity) const {
  if (index.empty()) {
    for (std::size_t i = places.size(); i-- > 0;) {
      if (places[i] == &entity) return static_cast<std::uint32_t>(i);
    }
    return None;
  }
  // Probing stops at an empty slot. There is one, because `Add` keeps the table at most half full.
  for (std::size_t at = Home(&entity, index.size()); index[at] != None; at = (at + 1) & (index.size() - 1)) {
    if (places[index[at]] == &entity) return index[at];
  }
  return None;
}

bool EntitySet::Add(IEntity& entity) {
  if (Contains(entity)) return false;
  places.push_back(&entity);
  // The 17th place builds 128 slots, and the 65th rebuilds them as 512. Places do not move, so
  // this may happen during a walk.
  if (places.size() > FewPlaces && places.size() * 2 > index.size()) {
    BuildIndex();
  } else if (!index.empty()) {
    Enter(places.size() - 1);
  }
  return true;
}

bool EntitySet::Remove(IEntity& entity) {
  std::uint32_t place = Find(entity);
  if (place == None) return false;
  // Must run before the place is nulled, because `Leave` hashes the entity stored there.
  if (!index.empty()) Leave(place);
  places[place] = nullptr;
  ++holes;
  if (walks > 0) return true;
  while (!places.empty() && !places.back()) {
    places.pop_back();
    --holes;
  }
  // Compacting shifts the positions, so the index is rebuilt.
  if (holes > FewPlaces && holes * 2 > places.size()) {
    std::erase(places, nullptr);
    holes = 0;
    BuildIndex();
  }
  return true;
}

IEntity& EntitySet::First() const {
  Iterator first = begin();
  if (first == end()) throw InvalidOperationError("the set of entities is empty");
  return *first;
}

std::vector<IEntity*> EntitySet::ToList() const {
  std::vector<IEntity*> list;
  list.reserve(size());
  for (IEntity& entity : *this) list.push_back(&entity);
  return list;
}

void EntitySet::BuildIndex() {
  index.assign(places.size() > FewPlaces ? std::bit_ceil(places.size() * 4) : 0, None);
  for (std::size_t i = 0; i < places.size() && !index.empty(); ++i) {
    if (places[i]) Enter(i);
  }
}

void EntitySet::Enter(std::size_t place) {
  std::size_t at = Home(places[place], index.size());
  while (index[at] != None) at = (at + 1) & (index.size() - 1);
  index[at] = static_cast<std::uint32_t>(place);
}

void EntitySet::Leave(std::uint32_t place) {
  std::size_t mask = index.size() - 1, hole = Home(places[place], index.size());
  while (index[hole] != place) hole = (hole + 1) & mask;
  // Closes the gap so that later probes do not stop early. An entry moves back only if its home is
  // not past the hole: with hole 5, an entry in slot 6 with home 6 stays, and one in slot 7 with
  // home 5 moves to 5.
  for (std::size_t at = (hole + 1) & mask; index[at] != None; at = (at + 1) & mask) {
    if (((at - Home(places[index[at]], index.size())) & mask) >= ((at - hole) & mask)) {
      index[hole] = index[at];
      hole = at;
    }
  }
  index[hole] = None;
}

}  // namespace game
