/*
 * Connects a dropdown widget to the entity that holds its options and its selected index. A click
 * on a row is sent to that entity as a SelectOptionEvent, which code can send as well. Choose then
 * stores the index, refreshes the view and schedules an OptionChosenEvent.
 */
#include "ui/dropdowns/entity_dropdown.h"

#include "framework/system.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"

namespace game {
namespace {

class EntityDropdownSystem : public EntityLookup {
 public:
  struct DropdownNode : Node {
    Has<EntityDropdown> View;
    Has<DropdownOptionList> List;
    Has<DropdownSelection> Selection;
  };

  EntityDropdownSystem() {
    On<&EntityDropdownSystem::Fill>();
    On<&EntityDropdownSystem::Choose>();
  }

  void Fill(ComponentAddedEvent&, DropdownNode& dropdown) {
    dropdown.View->Show(*dropdown.List, dropdown.Selection->Index);
  }

  void Choose(SelectOptionEvent& event, DropdownNode& dropdown) {
    if (event.Index < 0 || event.Index >= std::ssize(dropdown.List->Entities)) return;
    dropdown.Selection->Index = event.Index;
    dropdown.View->Show(*dropdown.List, event.Index);
    OptionChosenEvent chosen;
    chosen.Index = event.Index;
    chosen.Option = dropdown.List->Entities[event.Index];
    NewEvent(chosen).AttachNode(dropdown).Attach(chosen.Option).Schedule();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, EntityDropdownSystem);

}  // namespace

Ref<EntityDropdown> EntityDropdown::Build(GameObject& object) {
  auto dropdown = DropdownPopup::Build<EntityDropdown>(object);
  Ui::OwnEntity(object);
  return dropdown;
}

void EntityDropdown::Show(const DropdownOptionList& list, int index) {
  std::vector<std::string> captions;
  for (auto& option : list.Entities) {
    auto* label = option->TryGetComponentOf<OptionLabel>();
    captions.push_back(label ? label->Caption : option->Name());
  }
  // An index outside the list still fills the model, so the options can be opened and chosen. With
  // 3 captions, index 3 lists all three under an empty label.
  if (index >= 0 && index < std::ssize(captions)) return Setup(captions, index);
  Model->Clear();
  Model->AddRange(captions);
  Label->SetContent("");
}

void EntityDropdown::OnRowSelected(const Ref<VirtualListRow>& row) {
  // The index is read before the base class handles the row, so nothing done there can change what
  // is sent.
  SelectOptionEvent select(Model->IndexOf(row->Data));
  OptionDropdown::OnRowSelected(row);
  // Without an entity around the widget the click changes only the widget.
  if (auto entity = WidgetTree::EntityAround(*this)) EngineAccess::SendEvent(select, *entity);
}

}  // namespace game
