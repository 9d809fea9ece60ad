/*
 * Builds, parses, intersects and compares ranges of whole numbers. A range is stored as a start
 * and a count, so an exclusive end is the handiest form for the sums here: End and Between convert
 * to and from it. Results that could come out with a negative count are cut to an empty range.
 */
#include "services/math/int_range.h"

namespace game {
namespace {

// One past the last number: 3-7 is stored as (3, 5), so its end is 8.
int End(const IntRange& range) { return WrapAdd(range.Start, range.Count); }

// The end is exclusive and must not be below the start, as the count is not clamped here.
// Between(3, 8) gives (3, 5).
IntRange Between(int start, int end) { return {start, WrapAdd(end, WrapMul(start, -1))}; }

}  // namespace

// Cuts off negative numbers but keeps the last one: (-2, 4) becomes start 0 and count 5. A last
// number below the start gives count 0.
IntRange IntRange::FromFirstLast(int first, int last) {
  const int start = std::max(0, first);
  return {start, std::max(0, WrapAdd(WrapAdd(last, -start), 1))};
}

IntRange IntRange::Parse(std::string_view text) {
  const std::string numbers = ReplaceAll(ReplaceAll(text, "[", ""), "]", "");
  const std::size_t dash = numbers.find('-');
  // A dash in the first place would leave no first number, so "-5" gives the empty range too,
  // while "[3-7]" gives (3, 5).
  if (dash == std::string::npos || dash == 0) return {};
  const std::string_view view = numbers;
  const int first = ParseInt32(view.substr(0, dash));
  return FromFirstLast(first, ParseInt32(view.substr(dash + 1)));
}

IntRange IntRange::Intersect(const IntRange& other) const {
  // For 3-7 and 6-15 the start is 6 and the smaller end is 8, so the count is 2. Ranges that do
  // not meet give a negative difference, which becomes 0.
  const int start = std::max({0, Start, other.Start});
  return {start, std::max(0, WrapAdd(std::min(End(*this), End(other)), -start))};
}

void IntRange::Differences(const IntRange& other, IntRange& thisBefore, IntRange& thisAfter, IntRange& otherBefore,
                           IntRange& otherAfter) const {
  const IntRange a = *this, b = other;  // copies, because an output can be one of the inputs
  thisBefore = thisAfter = otherBefore = otherAfter = {};
  // For 3-7 against 5-9, thisBefore becomes 3-4 and otherAfter 8-9. The min and max calls keep
  // each piece within its own range when the two do not meet.
  if (b.Start > a.Start) {
    thisBefore = Between(a.Start, std::min(b.Start, End(a)));
  } else if (b.Start < a.Start) {
    otherBefore = Between(b.Start, std::min(a.Start, End(b)));
  }
  if (b.Last() < a.Last()) {
    thisAfter = Between(std::max(a.Start, End(b)), End(a));
  } else if (b.Last() > a.Last()) {
    otherAfter = Between(std::max(End(a), b.Start), End(b));
  }
}

std::string IntRange::ToText() const { return FormatText("{0}-{1}", Start, Last()); }

}  // namespace game

std::size_t std::hash<game::IntRange>::operator()(const game::IntRange& range) const {
  // The cast to 32 unsigned bits comes before the widening, so a negative result is not
  // sign-extended.
  return static_cast<std::uint32_t>(platform::WrapMul(range.Start, 397) ^ range.Count);
}
