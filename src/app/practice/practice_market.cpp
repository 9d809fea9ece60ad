#include "app/practice/named_components.h"
#include "app/practice/practice_desk.h"

namespace game {
namespace {

enum class Kind { Hull, Weapon, HullPaint, WeaponPaint, Ammunition, Container, Module };

struct MarketItem {
  const char* Name;
  Kind ItemKind;
  int Price;
  int OwnedCount = 0;  // at the beginning
};

// The first has the id 100. What is owned has the id of the market item + 100.
constexpr EntityId FirstItem = 100, OwnedOffset = 100, FirstModuleData = 120;
const std::vector<MarketItem>& Market() {
  static const std::vector<MarketItem> items{
      {"Light hull", Kind::Hull, 0, 1},   {"Medium hull", Kind::Hull, 1500},  {"Heavy hull", Kind::Hull, 9000},
      {"Light gun", Kind::Weapon, 0, 1},  {"Heavy gun", Kind::Weapon, 2000},  {"Sand", Kind::HullPaint, 0, 1},
      {"Forest", Kind::HullPaint, 300},   {"Steel", Kind::WeaponPaint, 0, 1}, {"Tracers", Kind::Ammunition, 500},
      {"Crate", Kind::Container, 100, 2}, {"Plate", Kind::Module, 800, 1},    {"Loader", Kind::Module, 800},
  };
  return items;
}

std::string Number(std::int64_t value) { return std::to_string(value); }

void AddKind(NamedComponents& item, Kind kind, int moduleKind) {
  switch (kind) {
    case Kind::Weapon:
      item.Add("CategoryMarker0").Add("LinkKindMarker0").Add("PartPrefabComponent", {"PracticeTurretView"});
      break;
    case Kind::Hull:
      item.Add("CategoryMarker1").Add("LinkKindMarker1").Add("LinkRouteAComponent");
      item.Add("PartPrefabComponent", {"PracticeHull"});
      break;
    case Kind::Module:
      item.Add("CategoryMarker2").Add("ItemKindComponent", {Number(moduleKind)}).Add("ItemGradeComponent", {"0"});
      item.Add("ItemSlotComponent", {Number(moduleKind)});
      break;
    case Kind::HullPaint:
      item.Add("LinkRouteBComponent");
      [[fallthrough]];
    case Kind::WeaponPaint:
      item.Add("CategoryMarker3").Add("PartPrefabComponent", {"PracticePaint"});
      break;
    case Kind::Ammunition:
      item.Add("CategoryMarker4");
      break;
    case Kind::Container:
      item.Add("CategoryMarker5").Add("ContainerContentsComponent");
      break;
  }
}

/// The market, and what the player owns of it.
class MarketDesk : public PracticeDesk {
 public:
  using PracticeDesk::PracticeDesk;

  void ShareAccount() override {
    int modules = 0;
    for (std::size_t i = 0; i < Market().size(); ++i) {
      const MarketItem& source = Market()[i];
      const EntityId id = FirstItem + static_cast<EntityId>(i);
      NamedComponents item;
      if (source.ItemKind == Kind::Module) item.Join("ModuleGroupComponent", id);
      item.Add("ItemTextComponent", {source.Name}).Add("ItemIconComponent");
      AddKind(item, source.ItemKind, modules);
      item.Add("PrimaryPriceComponent", {"0", Number(source.Price)});
      item.Add("SecondaryPriceComponent", {"0", "0", Number(source.Price / 10)});
      item.Add("SortOrderMarker").Add("SortOrderComponent", {Number(static_cast<int>(i))}).Add("ItemDetailsComponent");
      Player.Share(id, "market item", item.List);
      if (source.ItemKind != Kind::Module) continue;
      NamedComponents data;
      data.Join("ModuleGroupComponent", id).Add("ProgressPointsComponent", {"30"});
      data.Add("ItemStatsComponent").Add("EntityKeyComponent");
      Player.Share(FirstModuleData + modules++, "module data", data.List);
    }
    for (std::size_t i = 0; i < Market().size(); ++i) {
      const MarketItem& source = Market()[i];
      if (source.OwnedCount == 0) continue;
      const EntityId id = FirstItem + static_cast<EntityId>(i);
      NamedComponents item;
      item.Join("PlayerGroupComponent", PracticePlayer::UserId)
          .Add("ItemLinkComponent", {Number(id)})
          .Add("OwnedMarker");
      item.Add("ItemHolder", {Number(PracticePlayer::UserId)});
      if (source.ItemKind == Kind::Container) {
        item.Add("QuantityMarker").Add("OwnedQuantityComponent", {Number(source.OwnedCount)}).Add("CountableMarker");
      } else {
        item.Add(source.ItemKind == Kind::Module ? "ItemLevelComponent" : "FlaggedMarker");
      }
      Player.Share(id + OwnedOffset, "owned item", item.List);
    }
  }
};
PRACTICE_DESK(2, MarketDesk);

}  // namespace
}  // namespace game
