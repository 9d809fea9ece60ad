/*
 * Adds a score to every target hit of a targeting pass, so that hits near the aiming axis and near
 * the weapon weigh more. The weapon's weights set how much angle and distance count.
 */
#include "extras/battle/weapons/targeting/target_score.h"

#include "battle/weapons/targeting/targeting_data.h"
#include "framework/system.h"

namespace game {

REGISTER(TargetScoreWeights);

namespace {

class ScorePassSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<TargetScoreWeights> Weights;
  };
  ScorePassSystem() { On<&ScorePassSystem::AddScores>(); }
  void AddScores(ResolveHitsEvent& event, WeaponNode& weapon) {
    const TargetingData& pass = *event.Data;
    const TargetScoreWeights& weights = *weapon.Weights;
    for (RayTargetingResult* ray : pass.Results) {
      for (TargetHit* hit : ray->TargetHits) {
        // Adds to the weight that is already there. With an angle weight of 50, an angle of 5 and
        // an extent of 10, the angle costs 25; a distance weight of 20 at half of the pass
        // distance costs 10, so the hit gains 965. `Extent` and `Distance` of the pass must not be
        // 0.
        hit->Weight += 1000 - (weights.Angle * ray->AngleFromAxis / pass.Extent +
                               hit->Distance * weights.Distance / pass.Distance);
      }
    }
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, ScorePassSystem);

}  // namespace game
