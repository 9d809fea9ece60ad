#pragma once

#include "framework/entity.h"
#include "ui/text/localization.h"

namespace game {

class ItemModelProvider;
class ItemViewModel;

struct GradeColors {
  static Color ForGrade(int grade);  // an unknown grade has the colour of grade 0
};

/// Words that follow the name of an item, for the grades 0 to 3.
using GradeSuffixes = std::array<std::string, 4>;

/// Builds the displayed names of items. The root of the menu has the only instance.
class ItemTextFormat : public Behaviour {
 public:
  static constexpr std::string_view NameSeparator = " ";

  LocalizedKey Category0Key{"items.category.weapon"}, Category2Key{"items.category.module"},
      Category1Key{"items.category.hull"}, Category5Key{"items.category.container"},
      Category3Key{"items.category.paint"}, Category4Key{"items.category.ammunition"},
      Category6Key{"items.category.skin"};
  FIELDS(Behaviour, Category0Key, Category2Key, Category1Key, Category5Key, Category3Key, Category4Key, Category6Key)

  static Ref<ItemTextFormat> Instance();
  static inline Injected<ItemModelProvider> ViewModelSource;

  static std::string InCategory(std::string_view category, std::string_view name);  // "Paint: Forest"
  static std::string CategoryName(const IEntity* marketItem);  // empty if the item is null or has no category
  static std::string FullName(IEntity& marketItem);            // name and category, in the order of the language
  // Starts with the name of the hull or weapon that the item belongs to.
  static std::string DisplayName(const ItemViewModel& item);

  // Both return rich text: the name, the coloured suffix of the grade, and the description on the next line.
  static std::string NameWithGrade(const ItemViewModel& item, bool useFullName, const GradeSuffixes& suffixes);
  static std::string NameWithGradeByKind(IEntity& marketItem, const GradeSuffixes& suffixes);

  void Awake() override;
};

/// Localization keys of the grade suffixes, for a field of a view.
struct GradeSuffixKeys {
  LocalizedKey GradeSuffixKey0{"items.grade.common"}, GradeSuffixKey1{"items.grade.rare"},
      GradeSuffixKey2{"items.grade.epic"}, GradeSuffixKey3{"items.grade.legendary"};
  RECORD(GradeSuffixKey0, GradeSuffixKey1, GradeSuffixKey2, GradeSuffixKey3)

  GradeSuffixes Texts() const {
    return {GradeSuffixKey0.Text(), GradeSuffixKey1.Text(), GradeSuffixKey2.Text(), GradeSuffixKey3.Text()};
  }
};

}  // namespace game
