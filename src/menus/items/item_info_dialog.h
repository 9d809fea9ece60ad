#pragma once

#include "ui/popups/dialog_popup.h"
#include "ui/text/localization.h"

namespace game {

class SpriteByKeyImage;

/// Asks a question about an item, with its picture and price.
class ItemInfoDialog : public DialogPopup {
 public:
  Ref<GameObject> ExtraObject;
  LocalizedKey TitleKey, SubtitleKeyA, ButtonKey, SubtitleKeyB, PriceKey{"items.price"};
  Ref<SpriteByKeyImage> Icon;
  FIELDS(DialogPopup, ExtraObject, TitleKey, SubtitleKeyA, ButtonKey, SubtitleKeyB, PriceKey, Icon)

  static Ref<ItemInfoDialog> Build(GameObject& object);  // gives the dialog its own entity
  /// If `useKey` is set, the first caption is SubtitleKeyA or, with `alternate`, SubtitleKeyB. Otherwise the first
  /// caption is the price: `value` and its currency `unit`.
  void Setup(std::string_view name, std::string_view message, std::string_view iconKey, double value, bool useKey,
             std::string_view unit, bool alternate);
  void SetIcon(std::string_view key);
};

}  // namespace game
