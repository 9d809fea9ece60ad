#pragma once

#include "framework/nodes/node_description.h"

namespace game {

/// The descriptions that an entity matches, in the order in which it came to match them.
class EntityNodeSet {
 public:
  using Descriptions = std::vector<const NodeDescription*>;

  bool Add(const NodeDescription& description);  // false when it matched already
  bool Remove(const NodeDescription& description);
  bool Contains(const NodeDescription& description) const;
  const Descriptions& Matched() const { return matched; }

 private:
  Descriptions matched;
};

}  // namespace game
