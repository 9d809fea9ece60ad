#pragma once

#include "framework/component.h"

namespace game {

class ItemDetailsScreen;

/// Above all pages of a result: how the battle has ended, its scores, and what it was.
class BattleOutcome : public Behaviour, public IComponent {
 public:
  Ref<ItemDetailsScreen> Details;       // writes the words
  std::vector<Ref<GameObject>> Scores;  // of battles with sides
  FIELDS(Behaviour, Details, Scores)

  static constexpr float Height = 112;
  static Ref<BattleOutcome> Build(GameObject& object, const Ref<ItemDetailsScreen>& details);  // with an entity
};

}  // namespace game
