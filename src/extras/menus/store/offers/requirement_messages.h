#pragma once

#include "menus/store/offers/offer_panel.h"

namespace game {

/// On an offer panel: shows all requirements of the selected item, without a PanelStateQuery.
class DirectMessageView : public TemplateMessages {};

/// On an item with a NeededValueComponent: what the needed value refers to.
struct NeededTextComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

/// Shows the TextComponent of its entity in the text on the same object.
class PlainTextView : public Behaviour, public IComponent {};

}  // namespace game
