#pragma once

#include "framework/framework.h"

namespace game {

/// Sounds and other objects by the objects that they belong to.
class PairedList : public Behaviour {
 public:
  std::vector<Ref<Object>> Keys, Values, Extra;
  FIELDS(Behaviour, Keys, Values, Extra)

  void Add(const Ref<Object>& key, const Ref<Object>& value);
  const Ref<Object>& Get(const Ref<Object>& key) const;  // KeyNotFoundError without the key
  bool Contains(const Ref<Object>& key) const { return std::find(Keys.begin(), Keys.end(), key) != Keys.end(); }
};

}  // namespace game
