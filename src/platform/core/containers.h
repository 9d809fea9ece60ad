#pragma once

#include <initializer_list>
#include <list>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/core/errors.h"
#include "platform/core/fields.h"

namespace platform {

namespace containers {
/// Lets string keys be looked up by any kind of text.
template <class K>
struct Hash : std::hash<K> {};
template <>
struct Hash<std::string> : std::hash<std::string_view> {
  using is_transparent = void;
};
template <class K>
using Lookup = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, K>;

[[noreturn]] void ThrowKeyNotFound(std::string_view key);
[[noreturn]] void ThrowDuplicateKey(std::string_view key);
template <class K>
std::string Describe(const K& key) {
  if constexpr (requires { KindFor<K>::Make(); }) {
    if (auto* write = KindOf<K>.WriteText) return write(&key);
  }
  return std::string(ClassOf<K>().Name);
}

struct Put {
  void operator()(auto& map, auto&& key, auto&& value) const { map[std::move(key)] = std::move(value); }
};
struct Add {
  void operator()(auto& set, auto&& element) const { set.Add(std::move(element)); }
};

/// Returns the stable order of `count` elements. `less` may contradict itself.
std::vector<std::size_t> SortedOrder(std::size_t count, const void* context,
                                     bool (*less)(const void* context, std::size_t a, std::size_t b));
}  // namespace containers

/// A dictionary that keeps the order in which its keys were added. A reference to a value is valid until its key is
/// removed. To remove entries in a loop, loop over Keys().
template <class K, class V>
class OrderedMap {
 public:
  using Entry = std::pair<const K, V>;
  using Lookup = containers::Lookup<K>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> entries) {
    for (auto& [key, value] : entries) Add(key, value);
  }
  OrderedMap(const OrderedMap& other) {
    for (auto& [key, value] : other) Append(key, value);
  }
  OrderedMap(OrderedMap&& other) noexcept : entries(std::move(other.entries)), places(std::move(other.places)) {
    other.clear();
  }
  OrderedMap& operator=(OrderedMap other) noexcept {
    entries.swap(other.entries);
    places.swap(other.places);
    return *this;
  }

  V& At(const Lookup& key) {  // throws KeyNotFoundError
    if (V* found = Find(key)) return *found;
    containers::ThrowKeyNotFound(containers::Describe(K(key)));
  }
  const V& At(const Lookup& key) const { return const_cast<OrderedMap*>(this)->At(key); }
  V* Find(const Lookup& key) {  // null for an unknown key
    auto found = places.find(key);
    return found == places.end() ? nullptr : &found->second->second;
  }
  const V* Find(const Lookup& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  bool Contains(const Lookup& key) const { return Find(key) != nullptr; }

  V& Add(K key, V value) {  // throws DuplicateKeyError
    if (Contains(key)) containers::ThrowDuplicateKey(containers::Describe(key));
    return Append(std::move(key), std::move(value));
  }
  V& operator[](K key) {  // adds a default value for a new key
    V* found = Find(key);
    return found ? *found : Append(std::move(key), V());
  }
  bool Remove(const Lookup& key) {
    auto found = places.find(key);
    if (found == places.end()) return false;
    auto place = found->second;  // copied first: `key` may belong to the entry that is removed
    places.erase(found);
    entries.erase(place);
    return true;
  }

  std::vector<K> Keys() const {
    std::vector<K> keys;
    for (auto& entry : entries) keys.push_back(entry.first);
    return keys;
  }
  std::vector<V> Values() const {
    std::vector<V> values;
    for (auto& entry : entries) values.push_back(entry.second);
    return values;
  }

  std::size_t size() const { return entries.size(); }
  bool empty() const { return entries.empty(); }
  void clear() { places.clear(), entries.clear(); }
  auto begin() { return entries.begin(); }
  auto end() { return entries.end(); }
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }

 private:
  V& Append(K key, V value) {
    entries.emplace_back(key, std::move(value));
    auto place = std::prev(entries.end());
    try {
      places.emplace(std::move(key), place);
    } catch (...) {
      entries.pop_back();
      throw;
    }
    return place->second;
  }

  std::list<Entry> entries;
  std::unordered_map<K, typename std::list<Entry>::iterator, containers::Hash<K>, std::equal_to<>> places;
};

/// A set that keeps the order in which its elements were added.
template <class T>
class OrderedSet {
  struct Nothing {};

 public:
  using Lookup = containers::Lookup<T>;

  OrderedSet() = default;
  OrderedSet(std::initializer_list<T> elements) {
    for (auto& element : elements) Add(element);
  }

  bool Add(T element) {  // false if the element exists already
    if (Contains(element)) return false;
    elements.Add(std::move(element), {});
    return true;
  }
  bool Contains(const Lookup& element) const { return elements.Contains(element); }
  bool Remove(const Lookup& element) { return elements.Remove(element); }
  std::vector<T> Values() const { return elements.Keys(); }

  std::size_t size() const { return elements.size(); }
  bool empty() const { return elements.empty(); }
  void clear() { elements.clear(); }

  struct Iterator {
    using difference_type = std::ptrdiff_t;
    using value_type = T;
    using reference = const T&;
    using pointer = const T*;
    using iterator_category = std::forward_iterator_tag;
    const T& operator*() const { return Place->first; }
    const T* operator->() const { return &Place->first; }
    Iterator& operator++() { return ++Place, *this; }
    Iterator operator++(int) { return Iterator{Place++}; }
    bool operator==(const Iterator&) const = default;
    typename std::list<std::pair<const T, Nothing>>::const_iterator Place;
  };
  Iterator begin() const { return {elements.begin()}; }
  Iterator end() const { return {elements.end()}; }

 private:
  OrderedMap<T, Nothing> elements;
};

/// Stable sort for orders that may contradict themselves. `compare` returns whether a comes first, or a number or
/// ordering that is below 0 in that case. If it throws, the list is unchanged.
template <class List, class Compare>
void SafeSort(List& list, const Compare& compare) {
  struct Context {
    List& Elements;
    const Compare& Before;
  } context{list, compare};
  auto order = containers::SortedOrder(std::size(list), &context, [](const void* data, std::size_t a, std::size_t b) {
    auto& [elements, before] = *static_cast<const Context*>(data);
    auto result = before(std::as_const(elements)[a], std::as_const(elements)[b]);
    if constexpr (std::is_same_v<decltype(result), bool>)
      return result;
    else
      return result < 0;
  });
  std::vector<std::remove_cvref_t<decltype(list[0])>> sorted;
  sorted.reserve(order.size());
  for (std::size_t index : order) sorted.push_back(std::move(list[index]));
  for (std::size_t i = 0; i < order.size(); ++i) list[i] = std::move(sorted[i]);
}

template <class K, class T>
struct KindFor<OrderedMap<K, T>> : MapKind<OrderedMap<K, T>, K, T, containers::Put{}> {};
template <class T>
struct KindFor<OrderedSet<T>> : ListKind<OrderedSet<T>, T, containers::Add{}> {};

}  // namespace platform
