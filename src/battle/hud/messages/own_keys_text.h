#pragma once

#include "framework/framework.h"

namespace game {

/// Names the person's own keys in the text beside it: "{Forward}" is the key of that action, "{Fire*}" stands for both
/// of them.
class OwnKeysText : public Behaviour {
 public:
  FIELDS(Behaviour)

  static std::string Fill(std::string_view text);
  void LateUpdate() override;

 private:
  std::string shown;
};

}  // namespace game
