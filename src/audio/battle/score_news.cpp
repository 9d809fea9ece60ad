#include "audio/battle/score_news.h"

#include "audio/battle/battle_nodes.h"
#include "framework/system.h"

namespace game {

namespace {

/// Decides which scores are important enough for a sound.
class ScoreNewsSystem : public EntityLookup {
 public:
  ScoreNewsSystem() { On<&ScoreNewsSystem::Announce>(); }

  void Announce(ScoreChangedEvent&, BattleNodes::Side& side, All<Optional<NodeWith<ManyPointsMarker>>> manyPoints) {
    if (!manyPoints) ScheduleEventOfTypeOnNode<ScoreNewsEvent>(side);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, ScoreNewsSystem);

}  // namespace game
