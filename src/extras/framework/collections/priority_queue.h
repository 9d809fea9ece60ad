#pragma once

#include "framework/exceptions.h"

namespace game {

/// A binary heap that returns its smallest element first. Iterating gives the order of storage. After a change of the
/// queue, the next step of an iterator throws.
template <class T, class Compare = std::less<T>>
class PriorityQueue {
 public:
  explicit PriorityQueue(Compare less = {}) : less(std::move(less)) {}

  void Add(T item) {
    items.push_back(std::move(item));
    for (std::size_t at = items.size() - 1; at > 0 && less(items[at], items[(at - 1) / 2]); at = (at - 1) / 2) {
      std::swap(items[at], items[(at - 1) / 2]);
    }
    ++version;
  }
  T Take() {
    if (items.empty()) throw EmptyHeapException();
    T first = std::move(items.front());
    if (items.size() > 1) items.front() = std::move(items.back());
    items.pop_back();
    SiftDown();
    ++version;
    return first;
  }
  const T& Peek() const {
    if (items.empty()) throw EmptyHeapException();
    return items.front();
  }
  /// Copies the elements in the order of storage to `target`, from index `start`. Throws IndexError if the target is
  /// too small.
  void CopyTo(std::span<T> target, std::size_t start) const {
    for (std::size_t i = 0; i < items.size(); ++i) {
      if (start + i >= target.size()) throw IndexError("the target is too small for the queue");
      target[start + i] = items[i];
    }
  }
  int Count() const { return static_cast<int>(items.size()); }
  bool Contains(const T& item) const { return std::find(items.begin(), items.end(), item) != items.end(); }

  struct End {};
  class Iterator {  // also known as PriorityQueueEnumerator
   public:
    explicit Iterator(const PriorityQueue& queue) : queue(queue), version(queue.version) {}
    const T& operator*() const {
      ThrowHelper::CheckEnumerationState(at < queue.items.size() ? 1 : 2);
      return queue.items[at];
    }
    Iterator& operator++() {
      ThrowHelper::CheckVersion(version, queue.version);
      ++at;
      return *this;
    }
    bool operator==(End) const { return at >= queue.items.size(); }

   private:
    const PriorityQueue& queue;
    std::size_t at = 0;
    int version;
  };
  Iterator begin() const { return Iterator(*this); }
  End end() const { return {}; }

 private:
  void SiftDown() {
    for (std::size_t at = 0;;) {
      std::size_t best = at, left = 2 * at + 1, right = left + 1;
      if (left < items.size() && less(items[left], items[best])) best = left;
      if (right < items.size() && less(items[right], items[best])) best = right;
      if (best == at) return;
      std::swap(items[at], items[best]);
      at = best;
    }
  }
  Compare less;
  std::vector<T> items;
  int version = 0;
};

}  // namespace game
