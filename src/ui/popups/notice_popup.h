#pragma once

#include "framework/framework.h"

namespace game {

/// A notice that the back action closes.
class NoticePopup : public Behaviour {
 public:
  Ref<Component> Detail;
  FIELDS(Behaviour, Detail)

  void Show(bool withDetail);
  void Hide();
  void HideOnButton2();

  // Late: while the key is still being answered by the back action, that must find the notice open.
  void LateUpdate() override { HideOnButton2(); }
};

}  // namespace game
