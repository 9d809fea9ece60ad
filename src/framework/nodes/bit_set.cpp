/*
 * Stores the set as 64-bit words, of which the first `count` are in use. Words past `count` must
 * stay zero, because raising `count` brings them back into the set without clearing them.
 */
#include "framework/nodes/bit_set.h"

namespace game {

void BitSet::Clear(unsigned bit) {
  if (bit / 64 >= count) return;
  words[bit / 64] &= ~Bit(bit);
  // Equality and ContainsAll compare counts first, so empty words at the end must go. After
  // Set(70) and Clear(70) on an empty set, `count` falls from 2 to 0.
  Trim();
}

void BitSet::ClearAll() {
  std::fill_n(words.begin(), count, 0);
  count = 0;
}

bool BitSet::ContainsAll(const BitSet& other) const {
  if (count < other.count) return false;
  for (unsigned i = other.count; i-- > 0;) {
    if ((words[i] & other.words[i]) != other.words[i]) return false;
  }
  return true;
}

bool BitSet::ContainsNone(const BitSet& other) const {
  for (unsigned i = std::min(count, other.count); i-- > 0;) {
    if (words[i] & other.words[i]) return false;
  }
  return true;
}

bool BitSet::operator==(const BitSet& other) const {
  return count == other.count && std::equal(words.begin(), words.begin() + count, other.words.begin());
}

std::int32_t BitSet::GetHashCode() const {
  std::uint64_t hash = 1234;
  // The factor i + 1 makes the same word hash differently by position, while an empty word adds
  // nothing.
  for (unsigned i = count; i-- > 0;) hash ^= words[i] * (i + 1);
  return static_cast<std::int32_t>((static_cast<std::int64_t>(hash) >> 32) ^ static_cast<std::int64_t>(hash));
}

void BitSet::EnsureCapacity(unsigned capacity) {
  if (words.size() < capacity) words.resize(std::max<std::size_t>(words.size() * 2, capacity));
}

void BitSet::EnsureCount(unsigned word) {
  EnsureCapacity(word + 1);
  count = std::max(count, word + 1);
}

unsigned BitSet::Trim() {
  while (count > 0 && words[count - 1] == 0) --count;
  return count;
}

}  // namespace game
