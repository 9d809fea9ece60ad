#include "app/practice/practice_account.h"

#include "account/user_components.h"

namespace game {
namespace {

bool ReadValue(const FieldKind& kind, void* field, const std::string& text) {
  if (!kind.Element) return kind.ReadText && kind.ReadText(field, text);
  bool isRead = true;
  for (std::size_t start = 0; start < text.size();) {
    const std::size_t end = kind.IsOptional ? text.size() : std::min(text.find(',', start), text.size());
    kind.Add(field, [&](void*, void* element) {
      isRead &= ReadValue(*kind.Element, element, text.substr(start, end - start));
    });
    start = end + 1;
  }
  return isRead;
}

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
      item.Add("CategoryMarker5").Add("ContainerContentsComponent", {"106,108"});
      break;
  }
}

}  // namespace

NamedComponents& NamedComponents::Add(std::string_view name, const Values& values) {
  const ClassInfo* type = ClassInfo::Find(name);
  if (!type || !type->Make || !type->Is(ClassOf<SharedMarker>())) return *this;
  std::shared_ptr<Described> object(type->Create());
  auto component = std::dynamic_pointer_cast<IComponent>(object);
  if (!component) return *this;
  const std::vector<FieldEntry> fields = FieldsOf(*object);
  for (std::size_t i = 0; i < values.size(); ++i) {
    if (i < fields.size() && ReadValue(*fields[i].Kind, fields[i].Value, values[i])) continue;
    Mismatches.push_back(FormatText("{0}, value {1}: {2}", name, i + 1, values[i]));
  }
  List.push_back(std::move(component));
  return *this;
}

NamedComponents& NamedComponents::Join(std::string_view group, EntityId key) {
  const ClassInfo* type = ClassInfo::Find(group);
  if (type && type->MakeKeyed) {
    List.push_back(std::dynamic_pointer_cast<IComponent>(std::shared_ptr<Described>(type->MakeKeyed(key))));
  }
  return *this;
}

PracticeAccount::PracticeAccount(ServerClient& client, const std::string& login) : client(client) {
  ShareUser(login);
  ShareMarket();
  ShareBelongings();
  ShareStore();
  ShareChat();
  ShareModes();
  client.Send(std::make_shared<LobbyReadyEvent>(), {&client.Get(User)});
}

void PracticeAccount::Share(EntityId id, const char* text, NamedComponents components) {
  Mismatches.insert(Mismatches.end(), components.Mismatches.begin(), components.Mismatches.end());
  client.Share(id, std::move(components.List), text);
  shared.push_back(id);
}

void PracticeAccount::Unshare() {
  for (; !shared.empty(); shared.pop_back()) client.Unshare(shared.back());
}

void PracticeAccount::ShareUser(const std::string& login) {
  NamedComponents user;
  user.Join("PlayerGroupComponent", User).Add("CurrentUserComponent").Add("NameTextComponent", {login});
  user.Add("PointsComponent", {"1200"}).Add("LevelComponent", {"3"});
  user.Add("LevelTableComponent", {"0,200,500,1000,2000,4000"}).Add("UserProgressComponent", {"3"});
  user.Add("PrimaryBalanceComponent", {"5000"}).Add("SecondaryBalanceComponent", {"300"});
  user.Add("SourceLevelComponent", {"3"}).Add("SourceBalanceComponent").Add("SourceModeComponent", {"1"});
  user.Add("BlockListComponent").Add("TutorialStepNamesComponent");
  Share(User, "user", std::move(user));
}

void PracticeAccount::ShareMarket() {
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
    Share(id, "market item", std::move(item));
    if (source.ItemKind != Kind::Module) continue;
    NamedComponents data;
    data.Join("ModuleGroupComponent", id).Add("ProgressPointsComponent", {"30"});
    data.Add("ItemStatsComponent").Add("EntityKeyComponent");
    Share(FirstModuleData + modules++, "module data", std::move(data));
  }
}

void PracticeAccount::ShareBelongings() {
  for (std::size_t i = 0; i < Market().size(); ++i) {
    const MarketItem& source = Market()[i];
    if (source.OwnedCount == 0) continue;
    const EntityId id = FirstItem + static_cast<EntityId>(i);
    NamedComponents item;
    item.Join("PlayerGroupComponent", User).Add("ItemLinkComponent", {Number(id)}).Add("OwnedMarker");
    item.Add("ItemHolder", {Number(User)});
    if (source.ItemKind == Kind::Container) {
      item.Add("QuantityMarker").Add("OwnedQuantityComponent", {Number(source.OwnedCount)}).Add("CountableMarker");
    } else {
      item.Add(source.ItemKind == Kind::Module ? "ItemLevelComponent" : "FlaggedMarker");
    }
    Share(id + OwnedOffset, "owned item", std::move(item));
  }
  for (int kind : {0, 1}) {
    NamedComponents slot;
    slot.Join("PlayerGroupComponent", User).Add("SlotComponent").Add("ItemKindComponent", {Number(kind)});
    Share(300 + kind, "module slot", std::move(slot.Add("SlotFlagComponent")));
  }
}

void PracticeAccount::ShareStore() {
  Share(400, "payment method", NamedComponents().Add("PaymentMethodInfo", {"practice"}));
  const char* prices[] = {"0.99", "4.99", "9.99"};
  const char* amounts[] = {"100", "600", "1300"};
  const char* bonuses[] = {"0", "50", "200"};
  for (int i = 0; i < 3; ++i) {
    NamedComponents offer;
    offer.Add("OfferPrice", {"EUR", prices[i]}).Add("OfferMultipliers").Add("OfferAmount", {amounts[i], bonuses[i]});
    Share(410 + i, "offer", std::move(offer.Add("OfferDescription")));
  }
}

void PracticeAccount::ShareChat() {
  Share(500, "channel", NamedComponents().Add("ChannelTypeComponent", {"4"}).Add("NameTextComponent", {"General"}));
  Share(501, "channel", NamedComponents().Add("ChannelTypeComponent", {"5"}).Add("NameTextComponent", {"News"}));
}

void PracticeAccount::ShareModes() {
  Share(600, "map choice", NamedComponents().Add("NameTextComponent", {"Practice ground"}).Add("MapModesComponent"));
  const char* names[] = {"Practice", "Teams"};
  for (int i : {0, 1}) {
    NamedComponents mode;
    mode.Add("NameTextComponent", {names[i]}).Add("EntryRangeComponent", {"0", "100"});
    mode.Add("EntryThresholdComponent", {"0"}).Add("EntryOrderComponent", {Number(i)}).Add("LevelRangesComponent");
    Share(610 + i, "battle mode", std::move(mode));
  }
}

}  // namespace game
