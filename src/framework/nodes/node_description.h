#pragma once

#include "framework/nodes/bit_set.h"

namespace game {

/// What a node asks of an entity: components that it has and components that it lacks.
/// Equal requirements are one object, whatever node classes state them.
class NodeDescription {
 public:
  using Types = std::vector<const ClassInfo*>;

  static const NodeDescription& Of(const Types& required, const Types& excluded = {});
  static const NodeDescription& Empty();  // that of the plain Node: every entity has it

  const Types RequiredTypes, ExcludedTypes;  // without repetitions
  const BitSet RequiredBits, ExcludedBits;
  const bool IsEmpty;
  const unsigned Index;  // 0, 1, 2 ...: row in every node index

  bool Matches(const BitSet& components) const {
    for (const Word& word : words) {
      if ((components.Word(word.Index) & (word.Required | word.Excluded)) != word.Required) return false;
    }
    return true;
  }

  std::string SortKey() const;
  int CompareTo(const NodeDescription& other) const;
  std::string ToText() const;

  NodeDescription(Types required, Types excluded, unsigned index);  // use Of
  NodeDescription(const NodeDescription&) = delete;

 private:
  struct Word {
    unsigned Index;
    std::uint64_t Required, Excluded;
  };
  std::vector<Word> words;  // those of the bits that say anything
};

}  // namespace game
