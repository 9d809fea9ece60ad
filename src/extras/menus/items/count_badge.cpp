/*
 * Shows a number on an item's badge, either as a picture or as a label. Handlers for quantity,
 * stack and level pass their number to Show, which fills the badge, activates it and tells the
 * objects above. When a quantity or stack component is removed, ResetBadge hides the badge and
 * reports its release.
 */
#include "extras/menus/items/count_badge.h"

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"

namespace game {

void ItemIconUtil::SetIconByNumber(const Ref<SpriteByKeyImage>& icon, std::int64_t number) {
  ShowNumberIcon(*icon, number);
}

namespace {

/// Shows the level of an item, or how many the player has of it, on its badge.
class CountBadgeSystem : public EntityLookup {
 public:
  struct AnyBadgeNode : Node {
    Has<CountBadge> Badge;
  };
  template <class Value>
  struct BadgeNode : AnyBadgeNode {
    Has<Value> Its;
  };
  using QuantityNode = BadgeNode<OwnedQuantityComponent>;

  CountBadgeSystem() {
    On<&CountBadgeSystem::ShowQuantity>();
    On<&CountBadgeSystem::ShowStack>();
    On<&CountBadgeSystem::ShowLevel>();
    On<&CountBadgeSystem::ResetBadge>();
  }

  void ShowQuantity(AnyOf<ComponentAddedEvent, ItemCountChangedEvent>, QuantityNode& item) {
    // A quantity of 0 or less hides the badge; the stack and level handlers show their number
    // whatever it is.
    item.Its->Quantity > 0 ? Show(*item.Badge, *item.Entity, item.Its->Quantity) : HideBadge(*item.Badge);
  }
  void ShowStack(ComponentAddedEvent&, BadgeNode<StackComponent>& item) {
    Show(*item.Badge, *item.Entity, item.Its->Count);
  }
  void ShowLevel(ComponentAddedEvent&, BadgeNode<LevelComponent>& item) {
    Show(*item.Badge, *item.Entity, item.Its->Level);
  }

  // Handles only quantities and stacks: removing a LevelComponent leaves the badge as it is.
  void ResetBadge(ComponentRemovedEvent&, AnyOf<QuantityNode, BadgeNode<StackComponent>> counted) {
    const AnyBadgeNode& item = counted;
    // The badge itself may already be gone when the component is removed, and then there is
    // nothing to hide or report.
    if (!Ref<CountBadge>(*item.Badge)) return;
    // The receivers get three messages in this order: reset, hidden (from HideBadge) and released.
    item.Badge->SendUpwards(CountBadgeReset{});
    HideBadge(*item.Badge);
    item.Badge->SendUpwards(CountBadgeReleased{item.Badge->GetGameObject()});
  }

 private:
  static void Show(CountBadge& badge, const IEntity& item, std::int64_t count) {
    // The picture takes precedence, and the label is then left untouched. With a label and
    // WithName, a count of 3 gives the item's name followed by "x 3".
    if (badge.Picture) {
      ItemIconUtil::SetIconByNumber(badge.Picture, count);
    } else {
      badge.Label->SetContent(badge.WithName ? FormatText("{0} x {1}", PartOf<ItemTextComponent>(item).Name, count)
                                             : FormatNumber(count));
    }
    UiExt::SetActive(Shown(badge), true);
    badge.SendUpwards(CountBadgeShown{}, Receiver::Required);
  }
  static void HideBadge(CountBadge& badge) {
    UiExt::SetActive(Shown(badge), false);
    badge.SendUpwards(CountBadgeHidden{});
  }
  // Must choose as Show does, so that the part that was filled is the one switched on and off.
  // Both branches are converted because the two references have different types.
  static Ref<Component> Shown(const CountBadge& badge) {
    return badge.Picture ? Ref<Component>(badge.Picture) : Ref<Component>(badge.Label);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CountBadgeSystem);

}  // namespace
}  // namespace game
