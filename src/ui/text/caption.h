#pragma once

#include "framework/component.h"
#include "ui/text/localization.h"

namespace game {

/// Shows the text of a key in the label on the same object.
class Caption : public Behaviour {
 public:
  LocalizedKey Key;
  FIELDS(Behaviour, Key)
  void Awake() override;
};

}  // namespace game
