/*
 * Composes the texts under which items appear, from category, parent name, own name, grade suffix
 * and description. FullName builds on DisplayName and CategoryName, and the two NameWithGrade
 * methods pass their result through WithGrade. Category names come from localized keys on the one
 * ItemTextFormat component, which must have run Awake before an item with a category marker is
 * named.
 */
#include "menus/items/item_text_format.h"

#include "framework/nodes/part_of.h"
#include "menus/items/item_model_provider.h"
#include "model/items/item_components.h"
#include "services/config/language_setting.h"
#include "ui/text/color_tags.h"

namespace game {

namespace {

PerRun<Ref<ItemTextFormat>> instance;

// The grade is an index into suffixes: with {"", "I", "II"}, grade 2 adds a coloured "II", while
// grades 0, -1 and 3 add nothing. A description goes on a line of its own.
std::string WithGrade(std::string name, int grade, const GradeSuffixes& suffixes, std::string_view description) {
  if (grade >= 0 && grade < std::ssize(suffixes) && !suffixes[grade].empty()) {
    name += FormatText(" <color=#{0}>{1}</color>", UiColorUtil::ToHex(GradeColors::ForGrade(grade)), suffixes[grade]);
  }
  return description.empty() ? name : name + "\n" + std::string(description);
}

std::string Separated(const std::string& first, const std::string& second) {
  return first + std::string(ItemTextFormat::NameSeparator) + second;
}

}  // namespace

// Grades outside 1 to 3, negative ones included, get the light grey.
Color GradeColors::ForGrade(int grade) {
  switch (grade) {
    case 1:
      return {0.24f, 0.72f, 0.97f, 1};
    case 2:
      return {0.71f, 0.57f, 1, 1};
    case 3:
      return {1, 0.42f, 0.22f, 1};
    default:
      return {0.86f, 0.86f, 0.86f, 1};
  }
}

Ref<ItemTextFormat> ItemTextFormat::Instance() { return *instance; }
void ItemTextFormat::Awake() { instance = Ref<ItemTextFormat>(this); }

// The first marker in the table that the item has decides, so the order of the rows matters if an
// item has several. A null item or one without a marker gives an empty string.
std::string ItemTextFormat::CategoryName(const IEntity* marketItem) {
  if (!marketItem) return {};
  const std::pair<const ClassInfo&, LocalizedKey ItemTextFormat::*> categories[] = {
      {ClassOf<CategoryMarker0>(), &ItemTextFormat::Category0Key},
      {ClassOf<CategoryMarker1>(), &ItemTextFormat::Category1Key},
      {ClassOf<CategoryMarker2>(), &ItemTextFormat::Category2Key},
      {ClassOf<CategoryMarker5>(), &ItemTextFormat::Category5Key},
      {ClassOf<CategoryMarker3>(), &ItemTextFormat::Category3Key},
      {ClassOf<CategoryMarker4>(), &ItemTextFormat::Category4Key},
      {ClassOf<CategoryMarker6>(), &ItemTextFormat::Category6Key}};
  for (auto& [marker, key] : categories) {
    if (marketItem->HasComponent(marker)) return (*Instance().*key).Text();
  }
  return {};
}

std::string ItemTextFormat::InCategory(std::string_view category, std::string_view name) {
  // "Hull" and "Viking" give "Hull: Viking", but "Hull" and "Hull" give just "Hull".
  return category.empty() || category == name ? std::string(name) : FormatText("{0}: {1}", category, name);
}

std::string ItemTextFormat::FullName(IEntity& marketItem) {
  auto item = ViewModelSource->GetOrCreateFor(marketItem);
  if (!item) ThrowNullReference("view model of an item");
  std::string name = DisplayName(*item), category = CategoryName(&marketItem);
  // An empty category passes this test too, so no stray separator is added.
  if (ToLower(name).ends_with(ToLower(category))) return name;  // the name ends with the category, as in "Heavy hull"
  return LanguageSetting::Current() == LanguageSetting::Russian ? Separated(category, name) : Separated(name, category);
}

// A parent "Viking" with an item "Red" gives "Viking Red"; equal names are not doubled.
std::string ItemTextFormat::DisplayName(const ItemViewModel& item) {
  auto* linked = dynamic_cast<const LinkedItemViewModel*>(&item);
  auto parent = linked ? linked->Parent() : nullptr;
  return parent && parent->Name() != item.Name() ? FormatText("{0} {1}", parent->Name(), item.Name()) : item.Name();
}

std::string ItemTextFormat::NameWithGrade(const ItemViewModel& item, bool useFullName, const GradeSuffixes& suffixes) {
  std::string name =
      useFullName ? FullName(item.Market()) : Separated(CategoryName(item.MarketEntity().get()), item.Name());
  return WithGrade(std::move(name), item.TierValue(), suffixes, item.Description());
}

std::string ItemTextFormat::NameWithGradeByKind(IEntity& marketItem, const GradeSuffixes& suffixes) {
  const auto* grade = marketItem.TryGetComponentOf<GradeComponent>();
  // An item without a GradeComponent counts as grade 0 and gets the first suffix, if that is not
  // empty.
  return WithGrade(FullName(marketItem), grade ? grade->Grade : 0, suffixes,
                   PartOf<ItemTextComponent>(marketItem).Description);
}

}  // namespace game
