#pragma once

#include "framework/framework.h"

namespace game {

/// A growable set of small numbers.
class BitSet {
 public:
  static constexpr unsigned FirstWords = 20;

  void Set(unsigned bit) {
    if (bit / 64 >= count) EnsureCount(bit / 64);
    words[bit / 64] |= Bit(bit);
  }
  bool Get(unsigned bit) const { return bit / 64 < count && (words[bit / 64] & Bit(bit)); }
  std::uint64_t Word(unsigned index) const { return index < count ? words[index] : 0; }
  void Clear(unsigned bit);
  void ClearAll();

  bool ContainsAll(const BitSet& other) const;
  bool ContainsNone(const BitSet& other) const;
  bool operator==(const BitSet& other) const;
  std::int32_t GetHashCode() const;

  void EnsureCapacity(unsigned capacity);
  void EnsureCount(unsigned word);          // makes the set large enough for this word
  unsigned Trim();                          // drops empty words at the end
  unsigned Count() const { return count; }  // words in use
  unsigned Capacity() const { return static_cast<unsigned>(words.size()); }

 private:
  static std::uint64_t Bit(unsigned bit) { return std::uint64_t{1} << (bit % 64); }

  std::vector<std::uint64_t> words = std::vector<std::uint64_t>(FirstWords);
  unsigned count = 0;
};

}  // namespace game
