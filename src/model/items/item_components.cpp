/*
 * Registers the shared components of market items, owned items and slots, together with the shared
 * item events. Types that lack SharedMarker, such as HighlightMarker, EntityListComponent and
 * ItemSelectedEvent, are left out.
 */
#include "model/items/item_components.h"

#include "model/items/item_events.h"

namespace game {

REGISTER(ItemTextComponent);
REGISTER(ItemIconComponent);
REGISTER(PrimaryPriceComponent);
REGISTER(SecondaryPriceComponent);
// From here to RequirementComponent, markers and values come in pairs. Both need registering,
// because a value counts only while its marker is present.
REGISTER(GradeMarker);
REGISTER(GradeComponent);
REGISTER(StackMarker);
REGISTER(StackComponent);
REGISTER(SortOrderMarker);
REGISTER(SortOrderComponent);
REGISTER(RequirementMarker);
REGISTER(RequirementComponent);
REGISTER(AlwaysListedMarker);
REGISTER(ItemDetailsComponent);
REGISTER(DisplayConfigComponent);
REGISTER(PartPrefabComponent);

REGISTER(CategoryMarker0);
REGISTER(CategoryMarker1);
REGISTER(CategoryMarker2);
REGISTER(CategoryMarker3);
REGISTER(CategoryMarker4);
REGISTER(CategoryMarker5);
REGISTER(CategoryMarker6);
REGISTER(ExtraKindMarker);
REGISTER(BoostMarker);
REGISTER(PrimaryCurrencyMarker);
REGISTER(SecondaryCurrencyMarker);
REGISTER(VariantMarker);
REGISTER(LinkKindMarker0);
REGISTER(LinkKindMarker1);
REGISTER(LinkRouteAComponent);
REGISTER(LinkRouteBComponent);
REGISTER(LinkedEntityComponent);

// State of owned items and of the user; ItemLinkComponent leads from an owned item back to its
// market item by id.
REGISTER(OwnedMarker);
REGISTER(ItemLinkComponent);
REGISTER(ItemHolder);
REGISTER(FlaggedMarker);
REGISTER(CountableMarker);
REGISTER(QuantityMarker);
REGISTER(OwnedQuantityComponent);
REGISTER(PreferredFlagComponent);
REGISTER(ProgressComponent);
REGISTER(LevelComponent);
REGISTER(UserProgressComponent);
REGISTER(SlotComponent);
REGISTER(SlotFlagComponent);

// These events come from item_events.h, except OfferReference, which is a component of market
// items.
REGISTER(PurchaseItemEvent);
REGISTER(PurchaseItemSecondaryEvent);
REGISTER(MountItemEvent);
REGISTER(OpenContainerEvent);
REGISTER(ItemCountChangedEvent);
REGISTER(OfferReference);
REGISTER(RewardsReceivedEvent);

}  // namespace game
