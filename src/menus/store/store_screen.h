#pragma once

#include "platform/ui/selectable.h"
#include "ui/building/ui_area.h"
#include "ui/menu/menu_scene.h"

namespace game {

enum class StoreTab { Featured, VariantContainers, Containers, Money, Exchange };
NAMES(StoreTab, Featured, VariantContainers, Containers, Money, Exchange)

// The places on the pages.
struct FeaturedPage {
  UiArea Cards, Gifts;
  FeaturedPage();
};
struct MoneyPage {
  UiArea Offers, Signs, RegionButton, CatalogueButton;
  MoneyPage();
};

struct StoreScreen {
  /// The page of a tab, for whoever fills it while the menu is built. It is active while it shows, and has no entity.
  static GameObject& Page(MenuScene& scene, StoreTab tab);
  static void Open(StoreTab tab);
};

/// Makes the button beside it open a tab of the store.
class StoreTabButton : public Behaviour {
 public:
  StoreTab Tab = StoreTab::Featured;
  Ref<Selectable> Target;  // is selected then; may be none
  FIELDS(Behaviour, Tab, Target)

  void Click() const;
  void Awake() override;
};

}  // namespace game
