#pragma once

#include "framework/nodes/bit_set.h"

namespace game {

/// Describes which components an entity must have, and must not have, to match a node. Node classes with equal
/// requirements share one object.
class NodeDescription {
 public:
  using Types = std::vector<const ClassInfo*>;

  static const NodeDescription& Of(const Types& required, const Types& excluded = {});
  static const NodeDescription& Empty();  // of the plain Node, which every entity matches

  const Types RequiredTypes, ExcludedTypes;  // without duplicates
  const BitSet RequiredBits, ExcludedBits;
  const bool IsEmpty;
  const unsigned Index;  // index in every NodeIndex

  bool Matches(const BitSet& components) const {
    for (const Word& word : words) {
      if ((components.Word(word.Index) & (word.Required | word.Excluded)) != word.Required) return false;
    }
    return true;
  }

  std::string SortKey() const;
  int CompareTo(const NodeDescription& other) const;
  std::string ToText() const;

  NodeDescription(Types required, Types excluded, unsigned index);  // use Of() instead
  NodeDescription(const NodeDescription&) = delete;

 private:
  struct Word {
    unsigned Index;
    std::uint64_t Required, Excluded;
  };
  std::vector<Word> words;  // only words with required or excluded bits
};

}  // namespace game
