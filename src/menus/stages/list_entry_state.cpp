/*
 * Derives which kind of reward an entry shows from its code, counts and references, and looks up
 * the player's level and starting items.
 */
#include "menus/stages/list_entry_state.h"

#include "menus/items/item_model_provider.h"
#include "model/user/current_user.h"
#include "model/user/level_progress.h"

namespace game {

// A stored code wins over the amounts. Without one the first reward found counts: `CountA` 0,
// `CountB` 5 and `CountC` 3 give `SecondCount`.
std::int32_t ListEntryState::StatusCode() const {
  if ((Code == Container && !RefA) || (Code == Progress && !RefB)) return None;  // the reward is missing
  if (Code != None) return Code;
  if (RefA) return Container;
  if (RefB) return Progress;
  if (CountA > 0) return FirstCount;
  if (CountB > 0) return SecondCount;
  return CountC > 0 ? ThirdCount : None;
}

bool ListEntryState::IsNotable() const {
  const std::int32_t status = StatusCode();
  return status == SecondCount || status == ThirdCount || status == Container || status == Progress;
}

std::int32_t ServiceQueries::IntValue() { return CurrentUser::Progress().Level; }

std::vector<std::shared_ptr<ItemViewModel>> ServiceQueries::Choose() {
  return CurrentUser::Progress().Total > 0 ? ItemModels->ItemSetA2() : ItemModels->ItemSetA1();
}

}  // namespace game
