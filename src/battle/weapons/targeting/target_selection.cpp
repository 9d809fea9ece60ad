/*
 * Picks the best ray of a targeting pass and keeps a weapon's current target in step with it.
 * Shots and a periodic scan both start passes by sending a request, whose handlers fill the pooled
 * data before the call returns. A cast event then hands that data first to AcquireOrDrop, which
 * adds or removes CurrentTarget, and after that to Update, which replaces the target or announces
 * its movement. TargetTracking remembers what was last sent, and later passes are compared with
 * it.
 */
#include "battle/weapons/targeting/target_selection.h"

#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/targeting/line_of_sight.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/engine/event_scheduler.h"
#include "model/groups.h"
#include "services/math/math_util.h"

namespace game {

INSTALL("BattleInstaller.RegisterCoreSystems", 500, TargetSelection);

TargetSelection::TargetSelection() {
  OnLate<&TargetSelection::SelectBest>();  // after all hits have received their weights
  On<&TargetSelection::StartOwnShot>();
  On<&TargetSelection::StartBotShot>();
  On<&TargetSelection::OnResult>();
  // Update expects CurrentTarget to exist when the target is unchanged, so the handler that adds
  // it must run first. The scan handlers below need the same order.
  On<&TargetSelection::UpdateAfterShot>().After<&TargetSelection::OnResult>();
  On<&TargetSelection::OnScanResult>();
  On<&TargetSelection::UpdateAfterScan>().After<&TargetSelection::OnScanResult>();
  On<&TargetSelection::StartScanning>();
  On<&TargetSelection::StopScanning>();
  On<&TargetSelection::PeriodicScan>();
}

void TargetSelection::SelectBest(ResolveHitsEvent& event, Node&, Self<Optional<PierceNode>> pierce) {
  TargetingData& data = *event.Data;
  if (data.Results.empty()) return;
  // Each further target on a ray counts for less: with a Percent of 50, two hits of weight 10 at
  // indexes 0 and 1 add 10 + 5 = 15. Without falloff, each counts in full.
  const float share = pierce ? pierce->Falloff->Percent / 100 : 1;
  // The first ray stands in when no ray has a valid hit, so Best is set whenever there are results
  // and can still supply a surface.
  data.Best = data.Results.front();
  data.BestIndex = 0;
  // Starts at the lowest float, so that a ray with a negative score can still win.
  float bestScore = std::numeric_limits<float>::lowest();
  for (int i = 0; i < static_cast<int>(data.Results.size()); ++i) {
    RayTargetingResult& ray = *data.Results[i];
    bool hasValidHit = false;
    for (const TargetHit* hit : ray.TargetHits) {
      if (!hit->IsValid) continue;
      hasValidHit = true;
      ray.Score += hit->Weight * std::pow(share, static_cast<float>(hit->PierceIndex));
    }
    // Only a strictly higher score replaces the best, so the earlier ray wins a tie.
    if (!hasValidHit || !(ray.Score > bestScore)) continue;
    bestScore = ray.Score;
    data.Best = &ray;
    data.BestIndex = i;
  }
}

void TargetSelection::StartOwnShot(FireFollowEvent&, ShooterNode& weapon,
                                   Joined<VehicleGroupComponent, OwnVehicleNode>) {
  Shoot(weapon);
}
void TargetSelection::StartBotShot(FireFollowEvent&, ShooterNode& weapon,
                                   Joined<VehicleGroupComponent, BotVehicleNode>) {
  Shoot(weapon);
}

// The order matters: the request fills the data, the cast event updates the target from it, and
// the muzzle advances only after the shot has been announced as finished.
void TargetSelection::Shoot(ShooterNode& weapon) {
  TargetingData& data = TargetingEngine::Pools->TakeData();
  auto* release = weapon.Entity->TryGetComponentOf<ReleasePoint>();
  if (release && weapon.Entity->HasComponentOf<DirectedShotSettings>()) {
    AimPointTargetingEvent request(data, release->Position);
    ScheduleEventOnNode(request, weapon);
  } else {
    TargetingRequestEvent request(data);
    ScheduleEventOnNode(request, weapon);
  }
  TargetingCastEvent cast(data);
  ScheduleEventOnNode(cast, weapon);
  ShotFinishedEvent finished(data);
  ScheduleEventOnNode(finished, weapon);
  ScheduleEventOfTypeOnNode<MuzzleAdvanceEvent>(weapon);
}

namespace {

// Trace appends hits in the order the ray meets them, so the front one is the first target along
// the best ray.
std::optional<HitSnapshot> TargetOf(const TargetingData& data) {
  if (!data.Best || !data.Best->HasTargetHits()) return {};
  return SnapshotMapper::Map(*data.Best->TargetHits.front());
}
std::optional<StaticHit> SurfaceOf(const TargetingData& data) {
  return data.Best ? data.Best->StaticHit : std::nullopt;
}
// A surface alone is enough only if the settings select surfaces; a target hit always qualifies.
bool IsSelectable(const TargetingData& data, const TargetSelectionSettings& settings) {
  return data.Best && (data.Best->HasTargetHits() || (settings.SelectsSurface && data.Best->HasStaticHit()));
}

// Appearing or vanishing counts as movement; two absent values do not. Two present values are
// compared by their points alone, so a change of entity has to be noticed elsewhere, as Update
// does.
template <class T>
bool HasMoved(const std::optional<T>& now, const std::optional<T>& before) {
  return now && before ? !TargetSelection::IsNear(*now, *before) : now.has_value() != before.has_value();
}

}  // namespace

bool TargetSelection::IsNear(const HitSnapshot& a, const HitSnapshot& b) {
  return MathUtil::ApproxEqualVector(a.Point, b.Point, Tolerance);
}
bool TargetSelection::IsNear(const StaticHit& a, const StaticHit& b) {
  return MathUtil::ApproxEqualVector(a.Point, b.Point, Tolerance);
}

// Requires a selectable result and a weapon without CurrentTarget. Both checks throw before
// anything has changed.
void TargetSelection::Acquire(IEntity& weapon, const TargetingData& data, const TargetSelectionSettings& settings,
                              TargetTracking& tracking) {
  if (!data.AnyHit()) throw InvalidOperationError("no target to select: nothing was hit by " + weapon.ToText());
  if (!settings.SelectsSurface && !data.AnyTargetHit()) {
    throw InvalidOperationError("no target to select: only surfaces were hit by " + weapon.ToText());
  }
  auto target = std::make_shared<CurrentTarget>();
  target->Target = TargetOf(data);
  target->Surface = SurfaceOf(data);
  // Adding the component counts as sending, so the next unforced update waits a full Interval.
  // Tracking is filled before AddComponent, so code that reacts to the new component finds it up
  // to date.
  tracking.LastSentTime = Time::Now();
  tracking.Target = target->Target;
  tracking.Surface = target->Surface;
  weapon.AddComponent(target);
  if (tracking.Target) CheckSight(weapon, *tracking.Target);
}

void TargetSelection::CheckSight(IEntity& weapon, const HitSnapshot& target) {
  if (!weapon.HasComponentOf<LineOfSightSettings>()) return;
  LineOfSightCheckEvent check;
  NewEvent(check).Attach(weapon).Attach(target.Entity).Schedule();
}

void TargetSelection::OnResult(TargetingCastEvent& event, SelectingNode& weapon) { AcquireOrDrop(*event.Data, weapon); }
void TargetSelection::OnScanResult(TargetScanCastEvent& event, SelectingNode& weapon) {
  AcquireOrDrop(*event.Data, weapon);
}
// Handles only the change between having a target and having none. If a target is held and
// something is still selectable, Update decides whether it is the same one.
void TargetSelection::AcquireOrDrop(const TargetingData& data, SelectingNode& weapon) {
  const bool hasTarget = weapon.Entity->HasComponentOf<CurrentTarget>();
  const bool isSelectable = IsSelectable(data, *weapon.Settings);
  if (isSelectable && !hasTarget) Acquire(*weapon.Entity, data, *weapon.Settings, *weapon.Tracking);
  if (!isSelectable && hasTarget) weapon.Entity->RemoveComponentOf<CurrentTarget>();
}

// A shot reports movement at once, while a scan must wait for the Interval.
void TargetSelection::UpdateAfterShot(TargetingCastEvent& event, SelectingNode& weapon) {
  Update(weapon, *event.Data, true);
}
void TargetSelection::UpdateAfterScan(TargetScanCastEvent& event, SelectingNode& weapon) {
  Update(weapon, *event.Data, false);
}

void TargetSelection::Update(SelectingNode& weapon, const TargetingData& data, bool isForced) {
  const TargetSelectionSettings& settings = *weapon.Settings;
  TargetTracking& tracking = *weapon.Tracking;
  const float now = Time::Now();
  const std::optional<HitSnapshot> target = TargetOf(data);
  tracking.LastCheckTime = now;
  weapon.Latest->Target = target;
  weapon.Latest->Surface = SurfaceOf(data);

  if (!IsSelectable(data, settings)) {
    // AcquireOrDrop may already have removed the component in this same event, hence the tolerant
    // removal.
    weapon.Entity->RemoveComponentIfPresent<CurrentTarget>();
    tracking.Target.reset();
    return;
  }
  // Targets are the same if their entities match, wherever they were hit. Two results without a
  // target also count as the same, so a surface that moves leads to an update and not to a new
  // CurrentTarget.
  const bool isSame =
      target && tracking.Target ? target->Entity == tracking.Target->Entity : !target && !tracking.Target;
  if (!isSame) {
    weapon.Entity->RemoveComponentIfPresent<CurrentTarget>();
    Acquire(*weapon.Entity, data, settings, tracking);
    return;
  }
  // With an Interval of 0.5 and a last send at 10, a scan at 10.5 is still too early. A forced
  // call skips this wait but not the movement test below.
  if (!isForced && !(tracking.LastSentTime + settings.Interval < now)) return;
  // Right after Acquire, tracking equals the latest result, so adding a target is not followed by
  // a redundant update.
  const bool hasSurfaceMoved = settings.SelectsSurface && HasMoved(weapon.Latest->Surface, tracking.Surface);
  if (!hasSurfaceMoved && !(target && HasMoved(target, tracking.Target))) return;

  auto& current = weapon.Entity->GetComponentOf<CurrentTarget>();
  current.Target = weapon.Latest->Target;
  current.Surface = weapon.Latest->Surface;
  TargetUpdateEvent update;
  update.Target = target;
  if (settings.SelectsSurface) update.Surface = weapon.Latest->Surface;
  ScheduleEventOnNode(update, weapon);
  tracking.LastSentTime = now;
  // Tracking changes only when something is sent, so slow drift adds up against the last sent
  // point until it exceeds the tolerance.
  tracking.Target = weapon.Latest->Target;
  tracking.Surface = weapon.Latest->Surface;
  if (target) CheckSight(*weapon.Entity, *target);
}

void TargetSelection::StartScanning(ComponentAddedEvent&, SelectingNode& weapon) {
  // The handle is kept so that StopScanning can cancel the periodic event, which would otherwise
  // go on after the node is gone.
  weapon.Tracking->Scan = NewEventOfType<TargetScanEvent>().AttachNode(weapon).SchedulePeriodic(ScanInterval);
}
void TargetSelection::StopScanning(ComponentRemovedEvent&, SelectingNode& weapon) {
  if (weapon.Tracking->Scan) weapon.Tracking->Scan.Task().Cancel();
}

/// Drops the target of a wreck's weapon. Otherwise the weapon would still be heard and seen to aim.
void TargetSelection::PeriodicScan(TargetScanEvent&, SelectingNode& weapon,
                                   Joined<VehicleGroupComponent, Optional<WreckNode>> wreck) {
  if (wreck) {
    weapon.Entity->RemoveComponentIfPresent<CurrentTarget>();
    weapon.Tracking->Target.reset();
    return;
  }
  const bool isDue = weapon.Tracking->LastSentTime + weapon.Settings->Interval <= Time::Now();
  // A held target is checked on every scan, so its loss is noticed quickly. Without one, scanning
  // waits until Interval has passed since the last send: with 0.5 and a send at 10, until 10.5.
  if (!isDue && !weapon.Entity->HasComponentOf<CurrentTarget>()) return;
  TargetingData& data = TargetingEngine::Pools->TakeData();
  TargetingRequestEvent request(data);
  ScheduleEventOnNode(request, weapon);
  // Scans send their own cast event, so they refresh the target without finishing a shot or
  // advancing the muzzle.
  TargetScanCastEvent cast(data);
  ScheduleEventOnNode(cast, weapon);
}

}  // namespace game
