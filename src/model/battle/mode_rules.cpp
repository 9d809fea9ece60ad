/*
 * Maps mode numbers to marker types, loads the menu texts of the modes and decides whether a user
 * may use a mode. The texts are kept after the first load, while the access rule is read from the
 * configuration on each call.
 */
#include "model/battle/mode_rules.h"

#include "framework/entity.h"
#include "framework/needs/config.h"

namespace game {
namespace {

PerRun<std::optional<ModeTableConfig>> modeTable;

}  // namespace

REGISTER(FreeForAllModeMarker);
REGISTER(TeamModeMarker);
REGISTER(ObjectiveModeMarker);
REGISTER(ControlModeMarker);
REGISTER(SurvivalModeMarker);
REGISTER(FullPrivilegeMarker);
REGISTER(TesterPrivilegeMarker);

const ClassInfo& ModeRules::TypeForMode(std::uint8_t mode) {
  // The position in the array is the mode number, so 4 gives SurvivalModeMarker; reordering the
  // entries would change the mapping.
  const std::array types{&ClassOf<FreeForAllModeMarker>(), &ClassOf<TeamModeMarker>(), &ClassOf<ObjectiveModeMarker>(),
                         &ClassOf<ControlModeMarker>(), &ClassOf<SurvivalModeMarker>()};
  return *At(types, mode);
}

const OrderedMap<std::uint8_t, ModeEntry>& ModeTable::Entries() {
  auto& table = *modeTable;
  // Provider must be set before the first call; later calls return the stored table.
  if (!table) table = *Provider->GetConfig(Path)->GetObjectOf<ModeTableConfig>();
  return table->Modes;
}

bool AvailabilityRule::Allows(std::int32_t id, const IEntity& entity) const {
  const std::int32_t* mode = Modes.Find(id);
  // An empty FixedId equals no id, so it exempts nothing.
  return id == FixedId || !mode || AllowsForMode(*mode, entity);
}

bool AvailabilityRule::AllowsForMode(std::int32_t mode, const IEntity& entity) {
  // Here `mode` is the required privilege from the rule, not a battle mode. A tester passes 1 but
  // not 2.
  if (mode != 1 && mode != 2) return true;
  return entity.HasComponentOf<FullPrivilegeMarker>() || (mode == 1 && entity.HasComponentOf<TesterPrivilegeMarker>());
}

AvailabilityRule SettingsConfigReader::Read(IConfigProvider& provider) {
  return provider.GetConfig("menu/room_form")->GetValue<AvailabilityRule>("access");
}

}  // namespace game
