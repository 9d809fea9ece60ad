/*
 * Keeps two ordered maps that mirror each other, so lookups work from either side. `Put` writes a
 * pair to both maps and `Remove` erases it from both, which keeps their contents matched. `Add`
 * refuses a key or value already in use, while `Set` replaces it.
 */
#pragma once

#include "framework/exceptions.h"

namespace game {

/// Maps keys to values and back. Every key has one value, and every value has one key.
template <class K, class V>
class BidirectionalMap {
 public:
  void Add(K key, V value) {
    CheckPair(key, value);
    // Both checks come before `Put`, so a refused pair leaves the maps unchanged.
    if (forward.count(key)) throw DuplicateKeyException(containers::Describe(key));
    if (inverse.count(value)) throw DuplicateValueException(containers::Describe(value));
    Put(key, value);
  }
  // With the pairs 1-a and 2-b, `Set(1, b)` removes both and leaves only 1-b.
  void Set(K key, V value) {  // removes the old pairs of the key and of the value
    CheckPair(key, value);
    Remove(key);
    // The key is copied because `Remove` erases the inverse entry that holds it.
    if (auto found = inverse.find(value); found != inverse.end()) Remove(K(found->second));
    Put(key, value);
  }
  const V& Get(const K& key) const {
    auto found = forward.find(key);
    if (found == forward.end()) throw MissingKeyException(containers::Describe(key));
    return found->second;
  }
  const K& GetKey(const V& value) const {
    auto found = inverse.find(value);
    if (found == inverse.end()) throw MissingValueException(containers::Describe(value));
    return found->second;
  }
  bool Contains(const K& key) const { return forward.count(key) != 0; }
  bool ContainsValue(const V& value) const { return inverse.count(value) != 0; }
  bool Remove(const K& key) {
    auto found = forward.find(key);
    if (found == forward.end()) return false;
    // The inverse entry goes first, since `found->second` lives in the forward entry.
    inverse.erase(found->second);
    forward.erase(found);
    return true;
  }
  // Removes the pair only if the key currently has this very value.
  bool Remove(const K& key, const V& value) {
    auto found = forward.find(key);
    return found != forward.end() && found->second == value && Remove(K(key));
  }
  void Clear() { forward.clear(), inverse.clear(); }
  std::size_t size() const { return forward.size(); }

 private:
  static void CheckPair(const K& key, const V& value) {
    if constexpr (std::is_pointer_v<K>) {
      if (!key) throw NullKeyException();
    }
    if constexpr (std::is_pointer_v<V>) {
      if (!value) throw NullValueException();
    }
  }
  void Put(const K& key, const V& value) {
    forward.emplace(key, value);
    inverse.emplace(value, key);
  }
  std::map<K, V> forward;
  std::map<V, K> inverse;
};

}  // namespace game
