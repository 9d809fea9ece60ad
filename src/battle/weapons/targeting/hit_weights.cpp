/*
 * Adjusts the weights of hits and the scores of rays while a `ResolveHitsEvent` is handled. A hit
 * gains weight from the value that its target returns for a `HitWeightQuery`, from the side and
 * health of the target on a `TargetHitNotice`, and from being on the weapon's current target. The
 * index of the chosen ray is stored after `TargetSelection::SelectBest` and raises the score of
 * the ray at that index in the next pass, until the current target is removed.
 */
#include "battle/weapons/targeting/hit_weights.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/targeting/target_selection.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "services/math/math_util.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(TargetPriorityValue);

namespace {

template <class Action>
void ForEachHit(const TargetingData& data, Action action) {
  for (const RayTargetingResult* ray : data.Results) {
    for (TargetHit* hit : ray->TargetHits) action(*hit);
  }
}

/// Lets targets change the weight of hits on them.
class HitWeightSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Kind;
  };
  struct TargetNode : Node {
    Has<TargetPriorityValue> Priority;
  };
  HitWeightSystem() {
    On<&HitWeightSystem::AskTargets>();
    On<&HitWeightSystem::Answer>();
  }

  void AskTargets(ResolveHitsEvent& event, WeaponNode& weapon) {
    ForEachHit(*event.Data, [&](TargetHit& hit) {
      HitWeightQuery query;
      // The answer has to arrive during `Schedule`, because the value is read on the next line. A
      // target without a `TargetPriorityValue` leaves it at 0.
      NewEvent(query).Attach(hit.Entity).AttachNode(weapon).Schedule();
      hit.Weight += query.Value;
    });
  }
  void Answer(HitWeightQuery& query, TargetNode& target) {
    MendNumber("TargetPriorityValue", target.Priority->Value, -1e6f, 1e6f, 0);
    query.Value = target.Priority->Value;
  }
};

/// Notifies targets that a weapon would hit them.
class TargetHitNoticeSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Kind;
    Has<TeamGroupComponent> Side;
  };
  TargetHitNoticeSystem() { On<&TargetHitNoticeSystem::NotifyTargets>(); }

  void NotifyTargets(ResolveHitsEvent& event, WeaponNode& weapon) {
    ForEachHit(*event.Data, [&](TargetHit& hit) {
      TargetHitNotice notice;
      // Handlers change the weight through this pointer while the notice is being handled; the
      // notice itself ends with this call.
      notice.Hit = &hit;
      notice.Source = weapon.Side->Key;
      NewEvent(notice).AttachNode(weapon).Attach(hit.Entity).Schedule();
    });
  }
};

/// Prefers the weapon's current target, and damaged vehicles of its own side.
class TargetPrioritySystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<TrackedResult> Tracked;
  };
  struct AimedNode : Node {
    Has<CurrentTarget> Target;
  };
  struct TargetNode : Node {
    Has<TeamGroupComponent> Side;
    Has<HealthComponent> Health;
    Has<HealthRangeComponent> FullHealth;
  };
  TargetPrioritySystem() {
    On<&TargetPrioritySystem::FavourBestRay>();
    On<&TargetPrioritySystem::FavourCurrentTarget>();
    On<&TargetPrioritySystem::ForgetBest>();
    On<&TargetPrioritySystem::RateTarget>();
    // Has to follow `SelectBest`, which sets the index that is stored here.
    OnLate<&TargetPrioritySystem::StoreBest>().After<&TargetSelection::SelectBest>();
  }

  void StoreBest(ResolveHitsEvent& event, WeaponNode& weapon) {
    // A pass without a hit keeps the older index, so one miss does not cost the ray its bonus.
    if (event.Data->AnyTargetHit()) weapon.Tracked->BestIndex = event.Data->BestIndex;
  }
  // Otherwise the ray that led to the lost target would still be preferred in the search for a new
  // one.
  void ForgetBest(ComponentRemovedEvent&, AimedNode&, Self<WeaponNode> weapon) { weapon->Tracked->BestIndex.reset(); }

  /// Prefers the ray that was chosen in the last targeting pass. The current pass can have fewer rays.
  void FavourBestRay(ResolveHitsEvent& event, WeaponNode& weapon) {
    auto& rays = event.Data->Results;
    const std::optional<int> best = weapon.Tracked->BestIndex;
    if (best && *best >= 0 && *best < static_cast<int>(rays.size())) rays[*best]->Score += 10;
  }

  void FavourCurrentTarget(ResolveHitsEvent& event, AimedNode& weapon) {
    // The component can hold just a surface, with no target to favour.
    if (!weapon.Target->Target) return;
    const IEntity* current = weapon.Target->Target->Entity.get();
    ForEachHit(*event.Data, [&](TargetHit& hit) {
      // Far above the 8 that `RateTarget` can add at most, so the aim stays on its target unless a
      // `TargetPriorityValue` outweighs it.
      if (hit.Entity.get() == current) hit.Weight += 100;
    });
  }

  // Another side gives 2 in total. On the own side, an undamaged vehicle gets 1 + 5 = 6, a damaged
  // one 1 + 2 + 5 = 8, one below zero health 1 + 2 + 4 = 7, and one at exactly zero 1 + 2 = 3.
  void RateTarget(TargetHitNotice& notice, TargetNode& target) {
    if (notice.Source != target.Side->Key) return Add(2, "another side", notice, target);
    Add(1, "own side", notice, target);
    const float health = target.Health->Value;
    if (health != target.FullHealth->Value) Add(2, "damaged", notice, target);
    if (int sign = MathUtil::Sign(health)) Add(sign > 0 ? 5 : 4, sign > 0 ? "alive" : "below zero", notice, target);
  }

 private:
  void Add(float weight, std::string_view reason, TargetHitNotice& notice, const TargetNode& target) {
    notice.Hit->Weight += weight;
    Logger->Format(LogLevel::Debug, "Weight of {0} increased by {1}: {2}", *target.Entity, weight, reason);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, HitWeightSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, TargetHitNoticeSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, TargetPrioritySystem);

}  // namespace game
