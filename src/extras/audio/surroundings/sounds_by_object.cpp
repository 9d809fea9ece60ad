/*
 * Stores keys and values in two parallel lists, matched by position.
 */
#include "extras/audio/surroundings/sounds_by_object.h"

namespace game {

REGISTER(PairedList);

void PairedList::Add(const Ref<Object>& key, const Ref<Object>& value) {
  Keys.push_back(key);
  Values.push_back(value);
}

// Searches from the front, so the value added first wins for a duplicate key.
const Ref<Object>& PairedList::Get(const Ref<Object>& key) const {
  const auto place = std::find(Keys.begin(), Keys.end(), key);
  if (place == Keys.end()) throw KeyNotFoundError("the list has no value for " + (key ? key->ToText() : "null"));
  return At(Values, place - Keys.begin());
}

}  // namespace game
