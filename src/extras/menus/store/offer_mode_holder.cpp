/*
 * Registers a newly added offer text list with the panel above it.
 */
#include "extras/menus/store/offer_mode_holder.h"

#include "framework/system.h"
#include "menus/store/offer_lists.h"

namespace game {

namespace {

class OfferModeSystem : public EntityLookup {
 public:
  using ListNode = NodeWith<OfferTextList>;

  OfferModeSystem() { On<&OfferModeSystem::ShowInPanel>(); }

  void ShowInPanel(ComponentAddedEvent&, ListNode& list) {
    auto holder = list.Its->GetComponentInParent<OfferModeHolder>();
    // A list outside such a panel needs no registration.
    if (!holder) return;
    // Mode and content change together, so the mode describes the component that is stored.
    holder->Mode = OfferModeHolder::TextListMode;
    holder->Content = Ref<OfferTextList>(*list.Its);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, OfferModeSystem);

}  // namespace

}  // namespace game
