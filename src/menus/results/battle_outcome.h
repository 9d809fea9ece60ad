#pragma once

#include "framework/component.h"

namespace game {

class ItemDetailsScreen;

/// Header above all result pages: shows the outcome, the scores, the mode and the map.
class BattleOutcome : public Behaviour, public IComponent {
 public:
  Ref<ItemDetailsScreen> Details;       // sets the texts of the header
  std::vector<Ref<GameObject>> Scores;  // visible for modes with sides
  FIELDS(Behaviour, Details, Scores)

  static constexpr float Height = 112;
  // Adds an entity to `object`.
  static Ref<BattleOutcome> Build(GameObject& object, const Ref<ItemDetailsScreen>& details);
};

}  // namespace game
