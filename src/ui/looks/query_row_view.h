#pragma once

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "platform/ui/button.h"
#include "ui/text/amount_label.h"

namespace game {

/// An icon with an amount.
class QueryRowView : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<AmountLabel> Amount;
  FIELDS(Behaviour, Icon, Amount)

  /// The full amount and the reduced one. False when the icon is shown already.
  bool Set(std::int64_t amount, std::string_view iconKey, std::int64_t second) {
    Amount->Set(Shown(amount), Shown(second));
    return Icon->SetKey(iconKey);
  }
  static void PressButton(const Component& component) { component.GetComponent<Button>()->OnClick.Invoke(); }

 private:
  static std::int32_t Shown(std::int64_t amount) {
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(amount, INT32_MIN, INT32_MAX));
  }
};

}  // namespace game
