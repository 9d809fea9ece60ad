#pragma once

#include "framework/nodes/node_description.h"

namespace game {

/// Lists the node descriptions that an entity matches, in the order of matching.
class EntityNodeSet {
 public:
  using Descriptions = std::vector<const NodeDescription*>;

  bool Add(const NodeDescription& description);  // false if the description was already added
  bool Remove(const NodeDescription& description);
  bool Contains(const NodeDescription& description) const;
  const Descriptions& Matched() const { return matched; }

 private:
  Descriptions matched;
};

}  // namespace game
