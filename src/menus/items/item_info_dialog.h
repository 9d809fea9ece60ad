#pragma once

#include "ui/core/dialog_popup.h"
#include "ui/core/localization.h"

namespace game {

class SpriteByKeyImage;

/// Asks before an item is paid for.
class ItemInfoDialog : public DialogPopup {
 public:
  Ref<GameObject> ExtraObject;  // shown with the second subtitle
  LocalizedKey TitleKey{"itemInfoTitle"}, SubtitleKeyA{"upgradeObtain"}, ButtonKey{"settingsCancel"},
      SubtitleKeyB{"upgradeFindPoints"};
  Ref<SpriteByKeyImage> Icon;
  FIELDS(DialogPopup, ExtraObject, TitleKey, SubtitleKeyA, ButtonKey, SubtitleKeyB, Icon)

  static Ref<ItemInfoDialog> Build(GameObject& parent);  // a closed one

  /// The button that agrees shows the price, or with `useKey` one of the two subtitles.
  void Setup(std::string_view name, std::string_view message, std::string_view iconKey, std::int64_t value, bool useKey,
             std::string_view unit, bool alternate);
  void SetIcon(std::string_view key);
};

}  // namespace game
