#pragma once

#include "menus/navigation/store_tabs.h"
#include "platform/ui/selectable.h"
#include "ui/building/ui_area.h"
#include "ui/menu/menu_scene.h"

namespace game {

// Areas on the pages of the store.
struct FeaturedPage {
  UiArea Cards, Gifts;
  FeaturedPage();
};
struct MoneyPage {
  UiArea Offers, Signs, RegionButton, CatalogueButton;
  MoneyPage();
};

struct StoreScreen {
  /// Returns the page of a tab, to be filled while the menu is built. The page is active while visible, and has no
  /// entity.
  static GameObject& Page(MenuScene& scene, StoreTab tab);
};

/// Makes the button on the same object open a tab of the store.
class StoreTabButton : public Behaviour {
 public:
  StoreTab Tab = StoreTab::Featured;
  Ref<Selectable> Target;  // optional; selected after the tab has opened
  FIELDS(Behaviour, Tab, Target)

  void Click() const;
  void Awake() override;
};

}  // namespace game
