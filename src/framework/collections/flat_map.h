#pragma once

#include "framework/framework.h"

namespace game {

inline std::uint64_t HashOf(const void* pointer) { return reinterpret_cast<std::uintptr_t>(pointer) >> 3; }

/// A fast hash table in one block of memory, which allocates only to grow. Keys need a function `std::uint64_t
/// HashOf(key)`. The default key marks empty places and cannot be stored.
template <class Key, class Value>
class FlatMap {
 public:
  struct Entry {
    Key Name{};
    Value Content{};
  };

  Value* Find(const Key& key) {
    if (entries.empty()) return nullptr;
    for (std::size_t at = Home(key);; at = (at + 1) & Mask()) {
      if (entries[at].Name == key) return &entries[at].Content;
      if (entries[at].Name == Key{}) return nullptr;
    }
  }
  Value& operator[](const Key& key) {
    if (Value* found = Find(key)) return *found;
    if ((count + 1) * 4 > entries.size() * 3) Grow();
    ++count;
    return Place(key);
  }
  bool Remove(const Key& key) {
    Value* found = Find(key);
    if (!found) return false;
    std::size_t hole =
        reinterpret_cast<Entry*>(reinterpret_cast<char*>(found) - offsetof(Entry, Content)) - entries.data();
    for (std::size_t at = (hole + 1) & Mask(); !(entries[at].Name == Key{}); at = (at + 1) & Mask()) {
      if (((at - Home(entries[at].Name)) & Mask()) >= ((at - hole) & Mask())) {
        entries[hole] = std::move(entries[at]);
        hole = at;
      }
    }
    entries[hole] = Entry{};
    --count;
    return true;
  }
  void Clear() { entries.clear(), count = 0; }
  std::size_t size() const { return count; }

  template <class Use>
  void ForEach(Use&& use) {
    for (Entry& entry : entries) {
      if (!(entry.Name == Key{})) use(entry.Name, entry.Content);
    }
  }

 private:
  std::size_t Mask() const { return entries.size() - 1; }
  std::size_t Home(const Key& key) const { return HashOf(key) * 0x9E3779B97F4A7C15u >> shift; }
  Value& Place(const Key& key) {
    std::size_t at = Home(key);
    while (!(entries[at].Name == Key{})) at = (at + 1) & Mask();
    entries[at].Name = key;
    return entries[at].Content;
  }
  void Grow() {
    std::vector<Entry> old(entries.empty() ? 4 : entries.size() * 2);
    old.swap(entries);
    shift = 64 - std::countr_zero(entries.size());
    for (Entry& entry : old) {
      if (!(entry.Name == Key{})) Place(entry.Name) = std::move(entry.Content);
    }
  }

  std::vector<Entry> entries;
  std::size_t count = 0;
  int shift = 64;
};

}  // namespace game
