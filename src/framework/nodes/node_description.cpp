/*
 * Turns lists of component types into bit sets and keeps one NodeDescription for each distinct
 * pair of sets. Of looks a pair up by hash and creates the object only if no equal one exists, so
 * descriptions can be compared by address. They are never deleted, and their indexes stay valid as
 * positions in other tables.
 */
#include "framework/nodes/node_description.h"

#include "framework/entities/debug_text.h"
#include "framework/entities/type_ids.h"

namespace game {
namespace {

BitSet BitsOf(const NodeDescription::Types& types) {
  BitSet bits;
  for (const ClassInfo* type : types) bits.Set(ComponentTypeIndex::IndexOf(*type));
  return bits;
}

NodeDescription::Types WithoutRepetitions(const NodeDescription::Types& types) {
  NodeDescription::Types result;
  for (const ClassInfo* type : types) {
    if (std::find(result.begin(), result.end(), type) == result.end()) result.push_back(type);
  }
  return result;
}

// Sorting makes the text independent of the order in which the types were listed.
std::string SortedNames(const NodeDescription::Types& types) {
  std::vector<std::string_view> names;
  for (const ClassInfo* type : types) names.push_back(type->Name);
  std::sort(names.begin(), names.end());
  std::string text;
  for (std::string_view name : names) text.append(name) += ',';
  return text;
}

}  // namespace

// The bit sets are built from the members, since the parameters have been moved from by then. This
// relies on the types being declared before the bits.
NodeDescription::NodeDescription(Types required, Types excluded, unsigned index)
    : RequiredTypes(std::move(required)),
      ExcludedTypes(std::move(excluded)),
      RequiredBits(BitsOf(RequiredTypes)),
      ExcludedBits(BitsOf(ExcludedTypes)),
      IsEmpty(RequiredTypes.empty() && ExcludedTypes.empty()),
      Index(index) {
  for (unsigned i = 0; i < std::max(RequiredBits.Count(), ExcludedBits.Count()); ++i) {
    Word word{i, RequiredBits.Word(i), ExcludedBits.Word(i)};
    // Matches tests only these words. With Required 0b001 and Excluded 0b100, components 0b011 are
    // masked to 0b001 and match, while 0b101 stays 0b101 and fails.
    if (word.Required | word.Excluded) words.push_back(word);
  }
}

const NodeDescription& NodeDescription::Of(const Types& required, const Types& excluded) {
  static auto& known = *new std::unordered_multimap<std::int32_t, NodeDescription*>;
  BitSet requiredBits = BitsOf(required), excludedBits = BitsOf(excluded);
  std::int32_t hash = WrapAdd(excludedBits.GetHashCode(), WrapMul(31, requiredBits.GetHashCode()));
  auto [first, last] = known.equal_range(hash);
  for (; first != last; ++first) {
    NodeDescription& description = *first->second;
    // Different pairs can have the same hash, so the bits decide.
    if (description.RequiredBits == requiredBits && description.ExcludedBits == excludedBits) return description;
  }
  // The size is read before the insertion, so indexes run 0, 1, 2 without gaps.
  auto* made = new NodeDescription(WithoutRepetitions(required), WithoutRepetitions(excluded),
                                   static_cast<unsigned>(known.size()));
  known.emplace(hash, made);
  return *made;
}

const NodeDescription& NodeDescription::Empty() {
  static const NodeDescription& empty = Of({});
  return empty;
}

// Required types B and A with the excluded type C give "A,B,-C,".
std::string NodeDescription::SortKey() const { return SortedNames(RequiredTypes) + "-" + SortedNames(ExcludedTypes); }

int NodeDescription::CompareTo(const NodeDescription& other) const { return SortKey().compare(other.SortKey()); }

std::string NodeDescription::ToText() const {
  return "has " + DebugText::FormatList(RequiredTypes) + " lacks " + DebugText::FormatList(ExcludedTypes);
}

}  // namespace game
