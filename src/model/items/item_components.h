#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "model/items/stat_range.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Components of an item on the market.

struct ItemTextComponent : PlainComponent, SharedMarker {
  std::string Name, Description, Note;
  FIELDS(PlainComponent, Name, Description, Note)
};
struct ItemIconComponent : PlainComponent, SharedMarker {
  std::string Key;  // name of a sprite
  FIELDS(PlainComponent, Key)
};

struct PrimaryPriceComponent : PlainComponent, SharedMarker {
  std::int32_t FullPrice = 0, Price = 0;  // FullPrice is 0 if the price is not reduced
  FIELDS(PlainComponent, FullPrice, Price)
};
struct SecondaryPriceComponent : PlainComponent, SharedMarker {
  std::int32_t Unused = 0, FullPrice = 0, Price = 0;
  FIELDS(PlainComponent, Unused, FullPrice, Price)
};

// Each value below is used only while the item also has the marker of the same name.
struct GradeMarker : PlainComponent, SharedMarker {};
struct GradeComponent : PlainComponent, SharedMarker {
  std::int32_t Grade = 0;
  FIELDS(PlainComponent, Grade)
};
struct StackMarker : PlainComponent, SharedMarker {};
struct StackComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};
struct SortOrderMarker : PlainComponent, SharedMarker {};
struct SortOrderComponent : PlainComponent, SharedMarker {
  std::int32_t Order = 0;
  FIELDS(PlainComponent, Order)
};
struct RequirementMarker : PlainComponent, SharedMarker {};
struct RequirementComponent : PlainComponent, SharedMarker {
  std::int32_t RequiredValue = 0;  // progress that the player needs
  FIELDS(PlainComponent, RequiredValue)
};

/// Shows the item in lists although it has no price and the player does not own it: it is found in containers.
struct AlwaysListedMarker : PlainComponent, SharedMarker {};

struct DetailEntry {
  std::string Label;
  float BarValue = 0;  // 0 to 1
  RECORD(Label, BarValue)
};
struct ItemDetailsComponent : PlainComponent, SharedMarker {
  std::string Caption;
  std::vector<DetailEntry> Entries;
  std::vector<StatRange> Records;
  FIELDS(PlainComponent, Caption, Entries, Records)
};

struct DisplayRecord {
  std::string Name;
  RECORD(Name)
};
struct DisplayConfigComponent : PlainComponent, SharedMarker {
  DisplayRecord Display;
  FIELDS(PlainComponent, Display)
};

/// The model of a hull, weapon or paint for the vehicle in the menu.
struct PartPrefabComponent : PlainComponent, SharedMarker {
  std::string Name;  // name of an asset
  FIELDS(PlainComponent, Name)
};

// The kind of an item on the market.

struct CategoryMarker0 : PlainComponent, SharedMarker {};  // a weapon
struct CategoryMarker1 : PlainComponent, SharedMarker {};  // a hull
struct CategoryMarker2 : PlainComponent, SharedMarker {};  // a module
struct CategoryMarker3 : PlainComponent, SharedMarker {};  // a paint
struct CategoryMarker4 : PlainComponent, SharedMarker {};  // ammunition
struct CategoryMarker5 : PlainComponent, SharedMarker {};  // a container
struct CategoryMarker6 : PlainComponent, SharedMarker {};  // a skin
struct ExtraKindMarker : PlainComponent, SharedMarker {};  // a spray
struct BoostMarker : PlainComponent, SharedMarker {};
struct PrimaryCurrencyMarker : PlainComponent, SharedMarker {};
struct SecondaryCurrencyMarker : PlainComponent, SharedMarker {};

struct VariantMarker : PlainComponent, SharedMarker {};  // a container with several variants

// The markers below tell links and lists what an item is, in addition to its category.
struct LinkKindMarker0 : PlainComponent, SharedMarker {};      // a weapon
struct LinkKindMarker1 : PlainComponent, SharedMarker {};      // a hull
struct LinkRouteAComponent : PlainComponent, SharedMarker {};  // a hull
struct LinkRouteBComponent : PlainComponent, SharedMarker {};  // a paint for hulls, not for weapons

/// The hull or weapon to which a skin or ammunition belongs.
struct LinkedEntityComponent : PlainComponent, SharedMarker {
  std::int64_t Id = 0;
  FIELDS(PlainComponent, Id)
};

// Components of an item that a player owns.

struct OwnedMarker : PlainComponent, SharedMarker {};
struct ItemLinkComponent : PlainComponent, SharedMarker {
  std::int64_t MarketId = 0;
  FIELDS(PlainComponent, MarketId)
};
struct ItemHolder : PlainComponent, SharedMarker {
  std::int64_t UserId = 0;
  FIELDS(PlainComponent, UserId)
};
struct FlaggedMarker : PlainComponent, SharedMarker {};  // exists while the item is mounted
struct CountableMarker : PlainComponent, SharedMarker {};
struct QuantityMarker : PlainComponent, SharedMarker {};
struct OwnedQuantityComponent : PlainComponent, SharedMarker {
  std::int64_t Quantity = 0;
  FIELDS(PlainComponent, Quantity)
};
struct PreferredFlagComponent : PlainComponent, SharedMarker {
  bool IsSet = false;  // true: shown at the start of lists
  FIELDS(PlainComponent, IsSet)
};
struct ProgressComponent : PlainComponent, SharedMarker {
  // Points: still missing, at the start of the level, for the whole level.
  std::int32_t Current = 0, LevelStart = 0, Required = 0;
  FIELDS(PlainComponent, Current, LevelStart, Required)
};

/// On an owned hull or weapon, and on the user.
struct LevelComponent : PlainComponent, SharedMarker {
  std::int32_t Level = 0;
  FIELDS(PlainComponent, Level)
};
/// On the user: the progress that is compared with the requirements of items.
struct UserProgressComponent : PlainComponent, SharedMarker {
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Value)
};

// Components of a slot for modules.

struct SlotComponent : PlainComponent, SharedMarker {
  std::uint8_t Index = 0;
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Index, Value)
};
struct SlotFlagComponent : PlainComponent, SharedMarker {
  bool Flag = false;
  FIELDS(PlainComponent, Flag)
};

/// On a market item that is sold for money.
struct OfferReference : PlainComponent, SharedMarker {
  EntityId Offer = 0;
  FIELDS(PlainComponent, Offer)
};

// Components that the menu adds to items, owned or not.

struct HighlightMarker : PlainComponent {};    // the player looks at the item
struct ItemSeenComponent : PlainComponent {};  // the player has seen the item

/// The entities that a panel is to list.
struct EntityListComponent : PlainComponent {
  std::vector<std::shared_ptr<IEntity>> Entities;
};

}  // namespace game
