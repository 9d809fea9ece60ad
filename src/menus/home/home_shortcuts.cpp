/*
 * Adds a row of four shortcut buttons to the home screen and keeps three of them current.
 * AddShortcuts builds the buttons and stores them in a ShortcutPanel; DrivenItems then reads that
 * panel on every update and rewrites text, icon and visibility. The Modules button has a fixed
 * text and is not touched after building.
 */
#include "menus/garage/item_carousel_screen.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_view_model.h"
#include "menus/navigation/home_areas.h"
#include "menus/navigation/link_navigation.h"
#include "model/items/item_components.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/footer_areas.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"

namespace game {
namespace {

/// Shows the player's hull and weapon and the number of crates, on buttons that open them.
class DrivenItems : public Behaviour {
 public:
  // Used unchecked in Update, so it must be set right after the component is added.
  Ref<ShortcutPanel> Panel;
  FIELDS(Behaviour, Panel)

  void Update() override {
    const Ref<ItemCarouselScreen> garage = ItemCarouselScreen::Instance();
    if (!garage || !Items) return;  // null while the menu is closing
    Panel->Target = WidgetTree::EntityAround(*this);
    Show(Panel->FirstButton, garage->DefaultItemA);
    Show(Panel->SecondButton, garage->DefaultItemB);
    // The crates are looked up by a fixed id, while hull and weapon come from the garage's
    // defaults.
    Show(Panel->FourthButton, Items->Find(ShortcutPanel::FixedEntityId));
  }

  static inline Injected<ItemModelProvider> Items;

 private:
  static void Show(const Ref<Button>& button, const std::shared_ptr<ItemViewModel>& item) {
    // The tests run from left to right, so each pointer is checked before it is used. An item
    // without a living market entity counts as absent and its button is hidden.
    const bool isThere = item && item->MarketEntity() && item->MarketEntity()->IsAlive();
    UiExt::SetActive(*button, isThere);
    if (!isThere) return;
    const auto* owned = item->OwnedItem ? item->OwnedItem->TryGetComponentOf<OwnedQuantityComponent>() : nullptr;
    // A quantity of 3 gives "Name x 3". With zero, or without a quantity component, the name
    // stands alone.
    button->GetComponentInChildren<Text>(true)->SetContent(
        owned && owned->Quantity > 0 ? FormatText("{0} x {1}", item->Name(), owned->Quantity) : item->Name());
    const auto icon = button->GetComponentInChildren<SpriteByKeyImage>(true);
    // Runs on every update, so the key is set only when it differs.
    if (icon->Key != item->IconKey) icon->SetKey(item->IconKey);
  }
};

/// Adds the shortcuts below the vehicle, between the open chat and the right column.
void AddShortcuts(MenuScene& scene) {
  constexpr float height = 48;
  UiArea rest;
  rest.CutLeft(FooterAreas::ChatWidth + Gap::Small);
  rest.CutRight(Gap::Edge + HomeAreas::ColumnWidth + Gap::Inside);
  // This strip is only a margin; the next cut from the bottom gives the row itself.
  rest.CutBottom(Gap::Groups);
  GameObject& row = rest.CutBottom(height).Add(scene.Screen(ScreenState::Home), "Shortcuts");
  Ui::OwnEntity(row);
  const auto line = row.AddComponent<HorizontalLayoutGroup>();
  line->SetSpacing(Gap::Small);
  // Keeps the buttons at their own width, so that they gather in the middle instead of filling the
  // row.
  line->SetChildForceExpandWidth(false);
  line->SetChildAlignment(TextAnchor::MiddleCenter);
  const auto panel = row.AddComponent<ShortcutPanel>();
  // Only Modules passes a key, because DrivenItems writes the texts of the other three.
  const auto add = [&](std::string_view name, std::string_view icon, std::string_view key = {}) {
    const Ref<Button> button = ButtonLook::WithIcon(Ui::AddButton(row, name, key), icon);
    button->GetComponentInChildren<Text>(true)->SetFontSize(TextSize::Plain);
    constexpr int inside = static_cast<int>(Gap::Small);  // small, because German names are long
    button->GetComponent<HorizontalLayoutGroup>()->SetPadding({inside, inside, 0, 0});
    return button;
  };
  panel->FirstButton = add("Hull", "hull");
  panel->SecondButton = add("Weapon", "turret");
  panel->ThirdButton = add("Modules", "modules", "items.modules");
  panel->FourthButton = add("Crates", "crate");
  panel->FirstLabel = panel->FirstButton->GetComponentInChildren<Text>(true);
  panel->SecondLabel = panel->SecondButton->GetComponentInChildren<Text>(true);
  panel->ThirdLabel = panel->ThirdButton->GetComponentInChildren<Text>(true);
  // Comes last, when the panel already holds the buttons that Update needs.
  row.AddComponent<DrivenItems>()->Panel = panel;
}
MENU_PART(110, AddShortcuts);

}  // namespace
}  // namespace game
