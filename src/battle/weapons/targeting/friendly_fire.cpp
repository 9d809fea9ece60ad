/*
 * Goes through the hits of each ray when a pass is resolved, and marks those as invalid that
 * `TeamRelations` does not count as hits on another team.
 */
#include "battle/teams/team_relations.h"
#include "battle/weapons/targeting/targeting_data.h"
#include "framework/system.h"
#include "model/groups.h"

namespace game {

namespace {

/// Ignores hits on vehicles of the shooter's own side.
class FriendlyFireFilter : public EntityLookup {
 public:
  struct ShooterNode : Node {
    Has<TeamGroupComponent> Side;
  };
  FriendlyFireFilter() { On<&FriendlyFireFilter::FilterHits>(); }
  void FilterHits(ResolveHitsEvent& event, ShooterNode& shooter) {
    for (RayTargetingResult* ray : event.Data->Results) {
      for (TargetHit* hit : ray->TargetHits) {
        // The flag is only ever cleared here, so hits rejected elsewhere stay rejected.
        if (!TeamRelations::NotSameTeam(*hit->Entity, *shooter.Entity)) hit->IsValid = false;
      }
    }
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, FriendlyFireFilter);

}  // namespace game
