#pragma once

#include "ui/popups/popup_base.h"

namespace game {

/// Closes a popup when the player clicks anywhere.
class CloseOnClick : public Behaviour {
 public:
  Ref<PopupBase> Target;
  FIELDS(Behaviour, Target)
  bool Blocked = false;

  void Block() { Blocked = true; }
  void Unblock() { Blocked = false; }
  void OnEnable() override { Unblock(); }
  void Update() override;
};

}  // namespace game
