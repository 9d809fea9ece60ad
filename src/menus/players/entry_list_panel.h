#pragma once

#include "framework/component.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class Animator;
class Text;
}  // namespace platform

namespace game {

/// A window about another player or a prize, with the name in the title.
class EntryListPanel : public PopupBase, public IComponent {
 public:
  Ref<Text> TitleLabel;
  LocalizedKey TitleKey;  // {0} is the name, {1} a line break
  FIELDS(PopupBase, TitleLabel, TitleKey)

  void SetTitleAndShow(std::string_view name, std::vector<Ref<Animator>> backgrounds);
};

}  // namespace game
