#pragma once

#include "framework/framework.h"

namespace game {

/// Shows a notice that the back action closes.
class NoticePopup : public Behaviour {
 public:
  Ref<Component> Detail;
  FIELDS(Behaviour, Detail)

  void Show(bool withDetail);
  void Hide();
  void HideOnButton2();

  // In LateUpdate, because the back action handles the same key in Update and must find the notice open.
  void LateUpdate() override { HideOnButton2(); }
};

}  // namespace game
