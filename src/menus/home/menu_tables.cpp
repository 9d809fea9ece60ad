/*
 * Registers the components and templates of the menu tables, and creates one entity for each table
 * from the same configuration path. The templates have to be registered before CreateMenuTables
 * asks for entities of their types. Creation also derives the highest upgrade level and turns the
 * keys of ranks and rewards into texts, so readers of these two tables need no translation.
 */
#include "model/items/menu_tables.h"

#include "framework/engine/engine.h"
#include "framework/engine/iengine.h"
#include "framework/entities/template_registry.h"
#include "framework/install.h"
#include "framework/template.h"
#include "menus/rewards/level_reward_rows.h"
#include "menus/upgrades/upgrade_levels.h"
#include "ui/text/localization.h"

namespace game {

REGISTER(UpgradePointsComponent);
REGISTER(CurrencyTableComponent);
REGISTER(RankNamesComponent);

namespace {

struct UpgradePointsTemplate : IEntityTemplate {
  TemplateId Id{0x7A01};
  Declares<UpgradePointsComponent> Table{"upgradeLevels", DeclareOptions::AutoAdd};
};
struct CurrencyTableTemplate : IEntityTemplate {
  TemplateId Id{0x7A02};
  Declares<CurrencyTableComponent> Table{"currencies", DeclareOptions::AutoAdd};
};
struct RankNamesTemplate : IEntityTemplate {
  TemplateId Id{0x7A03};
  Declares<RankNamesComponent> Table{"ranks", DeclareOptions::AutoAdd};
};
struct RankRewardsTemplate : IEntityTemplate {
  TemplateId Id{0x7A04};
  Declares<LevelRewardTextsComponent> Table{"levelRewards", DeclareOptions::AutoAdd};
};

void RegisterMenuTableTemplates(IEngineService& engine) {
  engine.Templates().Register<UpgradePointsTemplate>();
  engine.Templates().Register<CurrencyTableTemplate>();
  engine.Templates().Register<RankNamesTemplate>();
  engine.Templates().Register<RankRewardsTemplate>();
}
INSTALL("MenuFeaturesInstaller.RegisterTemplates", 500, RegisterMenuTableTemplates);

// Overwrites the keys with their texts, so it must run once for each table; a second run would
// look up the texts as if they were keys.
void Translate(std::vector<std::string>& keys) {
  for (std::string& key : keys) key = Localization::Get(key);
}

void CreateMenuTables(IEngineService& service) {
  constexpr std::string_view path = "menutables";
  IEngine& engine = service.GetEngine();
  const IEntity& levels = engine.CreateEntityWithTemplateType<UpgradePointsTemplate>(path);
  // Each entry is a step between two levels, so there is one more level than entries: 9 entries
  // give a maximum of 10, and an empty table gives 1.
  UpgradeLevels::Max = static_cast<std::int32_t>(levels.GetComponentOf<UpgradePointsComponent>().Points.size()) + 1;
  engine.CreateEntityWithTemplateType<CurrencyTableTemplate>(path);
  // The names keep the language that is active at this moment.
  Translate(engine.CreateEntityWithTemplateType<RankNamesTemplate>(path).GetComponentOf<RankNamesComponent>().Names);
  Translate(
      engine.CreateEntityWithTemplateType<RankRewardsTemplate>(path).GetComponentOf<LevelRewardTextsComponent>().Texts);
}
INSTALL("MenuFeaturesInstaller.CreateEntities", 500, CreateMenuTables);

}  // namespace

}  // namespace game
