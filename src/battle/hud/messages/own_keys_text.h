#pragma once

#include "framework/framework.h"

namespace game {

/// Inserts the player's own keys into the text on the same object. "{Forward}" is the first key of this action,
/// "{Fire*}" lists all keys of the action.
class OwnKeysText : public Behaviour {
 public:
  FIELDS(Behaviour)

  static std::string Fill(std::string_view text);
  void LateUpdate() override;

 private:
  std::string shown;
};

}  // namespace game
