/*
 * Assembles the item screens, the tab rows that lead to them and the item popups, and attaches
 * them to the menu scene. BuildGarage is the entry point: it creates the navigator and the
 * carousel first, because the tabs call into both, and then adds the overview, the store pages and
 * the popups. The carousel keeps references to the tabs of one row only, so the order in which the
 * rows are added matters. A small system beside it supplies fade settings for vehicle models and
 * refreshes the carousel on a hotkey.
 */
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "fx/vehicle_model/part_effects.h"
#include "menus/containers/container_screen.h"
#include "menus/garage/item_card_grid.h"
#include "menus/garage/item_card_panel.h"
#include "menus/garage/item_carousel_screen.h"
#include "menus/garage/item_screen_navigator.h"
#include "menus/garage/item_slot_screen.h"
#include "menus/garage/item_tab_screen.h"
#include "menus/items/item_ui.h"
#include "menus/navigation/menu_flow.h"
#include "menus/navigation/store_tabs.h"
#include "menus/rewards/item_reward_popup.h"
#include "menus/stages/stage_screen.h"
#include "menus/stages/stage_tile.h"
#include "menus/store/offer_lists.h"
#include "menus/store/store_screen.h"
#include "menus/upgrades/upgrade_events.h"
#include "menus/upgrades/upgrade_item_summary.h"
#include "model/vehicle/shown_vehicle.h"
#include "ui/building/ui_area.h"
#include "ui/buttons/button_look.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/icon_slot.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/popups/notice_popup.h"
#include "ui/popups/popup_window.h"

namespace game {

// Builds the screens and popups for items, and places them in the menu.

namespace {

// Each call replaces the two tab references of the carousel screen, so an earlier row keeps
// working buttons but is no longer known to the carousel.
void AddSections(GameObject& screen, const Ref<ItemCarouselScreen>& items, const Ref<ItemScreenNavigator>& navigator) {
  using Open = void (ItemCarouselScreen::*)();
  const Ref<GameObject> row = ButtonLook::AddTabRow(screen, "Sections");
  // The cast to Open selects the overload without parameters.
  items->HullsTab = Ui::Action(*row, "Hulls", "items.hulls", items, Open(&ItemCarouselScreen::OpenItemEntryA));
  items->WeaponsTab = Ui::Action(*row, "Weapons", "items.weapons", items, Open(&ItemCarouselScreen::OpenItemEntryB));
  // Elements of a braced list are evaluated from left to right, so the buttons are created, and
  // stand in the row, in the order written here.
  for (const Ref<Button>& section :
       {items->HullsTab, items->WeaponsTab,
        Ui::Action(*row, "Looks", "items.looks", navigator, &ItemScreenNavigator::NavigateWithValueB,
                   ItemTab::HullPaints),
        EntityEvents::AddButton<UpgradeWindowOpenEvent>(*row, "Modules", "items.modules"),
        EntityEvents::AddButton<ItemCardPanelEvent>(*row, "Boosts", "items.boosts"),
        EntityEvents::AddButton<OfferRowListShowOffersPopupEvent>(*row, "Offers", "items.offers")}) {
    ButtonLook::Tab(section);
  }
}

// Adds one side for the hull and one for the weapon from the same code; IsOfWeapon tells each
// summary which mounted item it belongs to.
void BuildOverview(MenuScene& scene, const Ref<ItemCarouselScreen>& items, const Ref<ItemScreenNavigator>& navigator) {
  GameObject& overview = scene.Screen(ScreenState::VehicleOverview);
  AddSections(overview, items, navigator);
  for (bool isOfWeapon : {false, true}) {
    GameObject& side = *ItemUi::Side(overview, isOfWeapon ? "WeaponSide" : "HullSide", isOfWeapon);
    GameObject& summary = *Ui::Child(side, isOfWeapon ? "WeaponSummary" : "HullSummary");
    UpgradeItemSummary::Build(summary);
    summary.AddComponent<EntityBehaviour>();
    summary.AddComponent<MountedItemView>()->IsOfWeapon = isOfWeapon;
  }
  UiArea rest;
  // The cut-off strip is not used; it keeps the space of the tab row free. The slot screen then
  // gets the next 160 units below it, narrowed to 616 in the middle.
  rest.CutTop(ButtonLook::TabHeight, Gap::Groups);
  BuildItemSlotScreen(rest.CutTop(160).Middle(616).Add(overview, "Vehicles"));
}

// BuildItemCardGrid has to run first: the panel looks up Body and Boosts/Side by name and
// dereferences the results, so renaming them in the grid breaks this function.
void BuildBoosts(GameObject& object) {
  BuildItemCardGrid(object);
  auto panel = object.AddComponent<ItemCardPanel>();
  panel->Offer = object.GetTransform()->Find("Body")->GetGameObject();
  panel->Thanks = Ui::Hidden(object, "Thanks");
  GameObject& side = *panel->Offer->GetTransform()->Find("Boosts/Side")->GetGameObject();
  panel->SpendMore = Ui::Label(side, "SpendMore", "items.cards.spend_more")->GetGameObject();
  // Moves the label, which was added last, to the top of the side.
  panel->SpendMore->GetTransform()->SetSiblingIndex(0);
}

void BuildShortfallNotice(GameObject& object) {
  MakePopup(object);
  auto notice = object.AddComponent<NoticePopup>();
  GameObject& body = ItemUi::DialogBody(object);
  notice->Detail = Ui::Label(body, "Detail", "items.purchase.tokens_in_store");
  Ui::Action(body, "Close", "items.close", notice, &NoticePopup::Hide);
}

/// Builds the place for the picture of a selected item that has no model.
void BuildItemPicture(GameObject& place) {
  // Anchored to the upper right corner and moved left by the edge gap plus half the width of the
  // side, so that it lines up with the side's column.
  Ui::Place(place, {1, 1}, {-(Gap::Edge + ItemUi::SideWidth / 2), -120}, {160, 160});
  Ui::OwnEntity(place);
  place.AddComponent<ItemIconSlot>();
  auto slot = place.AddComponent<IconSlot>();
  slot->Image = Ui::Picture(place, "Picture");
  // Starts hidden, so that no empty picture is visible before an icon is set.
  slot->Hide();
}

// The navigator is needed by the carousel and by both tab rows, so it is created before them.
void BuildGarage(MenuScene& scene) {
  Ref<ItemScreenNavigator> navigator = BuildItemScreenNavigator(scene.Screen(ScreenState::ItemTabs));
  Ref<ItemCarouselScreen> items = BuildItemCarousel(scene.Screen(ScreenState::ItemCarousel));
  items->Navigator = navigator;
  Ui::Child(*navigator->ListScreen->GetGameObject(), "ItemPicture", &BuildItemPicture);
  BuildOverview(scene, items, navigator);
  // Called last, because the carousel highlights the tabs that were added last.
  AddSections(scene.Screen(ScreenState::ItemCarousel), items, navigator);
  // The same screen serves two store tabs; the flag tells the variant containers from the plain
  // ones.
  BuildContainerScreen(*Ui::Child(StoreScreen::Page(scene, StoreTab::Containers), "Crates"), false);
  BuildContainerScreen(*Ui::Child(StoreScreen::Page(scene, StoreTab::VariantContainers), "Variants"), true);
  Ui::Place(*Ui::Child(scene.Screen(ScreenState::Home), "StageTile", &BuildStageTile), {0, 0}, {232, 68}, {400, 88});

  Ui::Child(*scene.Popups, "Stages", &BuildStageScreen);
  Ui::Child(*scene.Popups, "Boosts", &BuildBoosts);
  Ui::Child(*scene.Popups, "ItemOffers", &BuildOfferScreen);
  Ui::Child(*scene.Popups, "ItemReward", &RewardPopup::Build);
  Ui::Child(*scene.Popups, "TokenNotice", &BuildShortfallNotice);
}
MENU_PART(500, BuildGarage);

class GarageSystem : public EntityLookup {
 public:
  GarageSystem() {
    On<&GarageSystem::ProvideFadeSettings>();
    On<&GarageSystem::ShowItemAgain>();
  }

  void ProvideFadeSettings(ComponentAddedEvent&, NodeWith<VehicleModelRoot>&,
                           All<NodeList<NodeWith<FadeSettings>>> settings) {
    // Settings that exist already are kept, so a second vehicle model does not create another
    // entity.
    if (settings.empty())
      CreateEntity("Fades").AddComponentOf<FadeSettings>([](auto& fade) { fade.UseLightFade = true; });
  }
  void ShowItemAgain(ScreenHotkeyShowItemAgainEvent&, Node&) {
    // The hotkey can arrive while there is no carousel screen, and is ignored then.
    if (auto screen = ItemCarouselScreen::Instance()) screen->Refresh();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, GarageSystem);

}  // namespace

}  // namespace game
