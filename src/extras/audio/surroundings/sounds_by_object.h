#pragma once

#include "framework/framework.h"

namespace game {

/// Maps objects to sounds or other objects.
class PairedList : public Behaviour {
 public:
  std::vector<Ref<Object>> Keys, Values, Extra;
  FIELDS(Behaviour, Keys, Values, Extra)

  void Add(const Ref<Object>& key, const Ref<Object>& value);
  const Ref<Object>& Get(const Ref<Object>& key) const;  // throws KeyNotFoundError for an unknown key
  bool Contains(const Ref<Object>& key) const { return std::find(Keys.begin(), Keys.end(), key) != Keys.end(); }
};

}  // namespace game
