#pragma once

#include "platform/ui/selectable.h"
#include "ui/menu/menu_scene.h"

namespace game {

enum class StoreTab { Featured, VariantContainers, Containers, Money, Exchange };
NAMES(StoreTab, Featured, VariantContainers, Containers, Money, Exchange)

struct StoreScreen {
  static constexpr float Margin = 56, BelowTools = 96;  // of the pages; a line of tools lies along the upper edge

  /// The page of a tab, for whoever fills it while the menu is built. It is active while it shows, and has no entity.
  static GameObject& Page(MenuScene& scene, StoreTab tab);
  static void Open(StoreTab tab);
  static void PlaceTool(GameObject& tool, int place);  // from the right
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
