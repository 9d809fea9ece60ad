/*
 * Copies an item's name into a text at each Bind; a later change needs another Bind.
 */
#include "extras/menus/items/item_name_label.h"

#include "menus/items/item_view_model.h"
#include "platform/ui/text.h"

namespace game {

void ItemNameLabel::Bind(const Boxed& item) { Text->SetContent(item.As<std::shared_ptr<ItemViewModel>>()->Name()); }

}  // namespace game
