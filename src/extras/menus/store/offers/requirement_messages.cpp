/*
 * Shows the requirements of the selected item as messages in the offer panel. A selection hides
 * the old messages, and the late handlers then fill in a name, a number, or a number with a text,
 * depending on the item's components. Removing a requirement from the shown item hides its
 * message. Apart from this, labels receive the text of their entity's TextComponent.
 */
#include "extras/menus/store/offers/requirement_messages.h"

#include "framework/system.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "platform/ui/text.h"
#include "ui/lists/selection_events.h"

namespace game {

REGISTER(NeededTextComponent);

namespace {

class RequirementMessageSystem : public EntityLookup {
 public:
  using View = All<NodeWith<DirectMessageView>>;
  using Link = All<NodeWith<ShownItemLink>>;
  using IndexNode = NodeWith<NeededIndexComponent>;
  using ValueNode = NodeWith<NeededValueComponent>;
  struct TextNode : Node {
    Has<PlainTextView> View;
    Has<TextComponent> Data;
  };

  RequirementMessageSystem() {
    On<&RequirementMessageSystem::HideMessages>();
    // These two answer the same event as HideMessages. They run late so that it cannot hide what
    // they have just shown.
    OnLate<&RequirementMessageSystem::ShowNameMessage>();
    OnLate<&RequirementMessageSystem::ShowNumberMessage>();
    On<&RequirementMessageSystem::HideMessage>();
    On<&RequirementMessageSystem::ShowLabelText>();
  }

  void HideMessages(RowSelectedEvent&, Node&, View view) { view->Its->HideMessages(); }
  void ShowNameMessage(RowSelectedEvent&, IndexNode& item, View view, All<NodeWith<RankNamesComponent>> names) {
    view->Its->FillName(item.Its->Index, names->Its->Names);
  }

  void ShowNumberMessage(RowSelectedEvent&, ValueNode& item, Self<Optional<NodeWith<NeededTextComponent>>> text,
                         View view) {
    DirectMessageView& messages = *view->Its;
    // Without a text the number stands alone. With one, ownership picks the template: D for an
    // owned item, C for another.
    if (!text) return messages.FillNumber(item.Its->Value);
    const bool isOwned = item.Entity->HasComponentOf<OwnedMarker>();
    messages.FillCombo(isOwned ? messages.ComboTemplateD : messages.ComboTemplateC, item.Its->Value, text->Its->Text);
  }

  void HideMessage(ComponentRemovedEvent&, AnyOf<IndexNode, ValueNode> item, View view, Link link) {
    // The component may leave an item that the panel is not showing; the visible messages then
    // belong to another item and stay.
    if (link->Its->Item.get() != item.Entity) return;
    (item.Is<IndexNode>() ? view->Its->NameMessage : view->Its->NumberMessage)->SetActive(false);
  }

  void ShowLabelText(ComponentAddedEvent&, TextNode& label) {
    label.View->GetComponent<Text>()->SetContent(label.Data->Text);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, RequirementMessageSystem);

}  // namespace
}  // namespace game
