/*
 * Drives and aims the bots of this machine with one behaviour tree per bot. In each physics step,
 * Tick picks a weapon that has targeting, refreshes the target's body and ticks the tree. The
 * leaves write to BotBrain, BotCombat, ChassisComponent and TurretState, and SendControlChange
 * then reports changed driving axes. Combat ends in BotCombat::Fire, which BotFireSystem reads to
 * shoot. Costly checks run after delays, so the ticks in between work with stored results.
 * Separate frame handlers maintain the hunting marker and the signs in player names.
 */
#include <algorithm>

#include "battle/teams/team_relations.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/physics/physics.h"
#include "services/behaviour_tree/behaviour_tree_builder.h"
#include "services/math/game_layers.h"

namespace game {

namespace {

/// Drives and aims the vehicles of bots. Uses the same controls as a player.
class BotBehaviourSystem : public EntityLookup {
 public:
  // BotBrain is on vehicles that this machine drives, so bots driven elsewhere don't match this
  // node.
  struct BotNode : Node {
    Has<RigidbodyComponent> Body;
    Has<ChassisComponent> Chassis;
    Has<BodyCollidersComponent> Colliders;
    Has<BotDestination> Destination;
    Has<BotCombat> Combat;
    Has<BotBrain> Brain;
  };
  // Without ControlEnabledComponent the bot gets no ticks. Its removal leads to
  // CentreTurretOfStopped, which leaves the turret centred and the trigger released.
  struct DrivingNode : BotNode {
    Has<ControlEnabledComponent> IsEnabled;
  };
  struct WeaponNode : Node {
    Has<SceneObjectComponent> Turret;
    Has<TurretState> State;

    RayTargeting* Targeting() const {  // weapons that keep a target have an AltRayTargeting instead
      auto* plain = Entity->TryGetComponentOf<RayTargeting>();
      return plain ? plain : Entity->TryGetComponentOf<AltRayTargeting>();
    }
  };
  // The bot aims with the first weapon that has targeting.
  using WeaponsOf = Joined<VehicleGroupComponent, NodeList<WeaponNode>>;

  /// The bot and the weapon that the tree controls in this tick.
  struct Pair {
    // Both pointers are borrowed from the handler that fills them in. Don't use them after it has
    // returned.
    BotNode* Bot = nullptr;
    WeaponNode* Weapon = nullptr;
  };

  BotBehaviourSystem() {
    On<&BotBehaviourSystem::BuildTree>();
    On<&BotBehaviourSystem::Tick>();
    On<&BotBehaviourSystem::CentreTurretOfStopped>();
    On<&BotBehaviourSystem::SendIdEvent>();
    On<&BotBehaviourSystem::MarkIfReferenced>();
    On<&BotBehaviourSystem::MarkOwnName>();
  }

  struct NumberedNode : Node {
    Has<BotIdComponent> Number;
    Has<BotBrain> Brain;
  };
  struct HunterNode : Node {
    Has<BotDestination> Destination;
  };
  struct OwnVehicleNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct NamedNode : Node {
    Has<NameComponent> Name;
    Has<ContactsComponent> Near;
  };
  struct PersonNode : Node {
    Has<LocalPlayerComponent> IsPerson;
  };

  // The node needs the number and the brain, so a machine that doesn't drive the bot sends no
  // answer.
  void SendIdEvent(ComponentAddedEvent&, NumberedNode& bot) {
    BotIdEvent event;
    event.Id = bot.Number->Id;
    ScheduleEventOnNode(event, bot);
  }
  // Compares again in each frame, because the server can change the destination at any time.
  // Adding and removing are conditional, so an unchanged result leaves the entity as it is.
  void MarkIfReferenced(FrameEvent&, HunterNode& bot, All<OwnVehicleNode> own) {
    const IEntity* target = bot.Destination->Target();
    if (target && *target == *own->Entity) {
      bot.Entity->AddComponentIfAbsent<HuntsPlayerMarker>();
    } else {
      bot.Entity->RemoveComponentIfPresent<HuntsPlayerMarker>();
    }
  }
  // Changes the names of the other players; the one at this machine is skipped. With a contact,
  // "Fox" becomes "▲ Fox". The next frame finds the sign and adds no second one, and once the
  // contacts are empty the name is "Fox" again.
  void MarkOwnName(FrameEvent&, NamedNode& player, All<PersonNode> person) {
    constexpr std::string_view oldSign = "△ ";  // an older sign, which players' own names never contain
    if (player.Entity == person->Entity) return;
    std::string& name = player.Name->Name;
    if (player.Near->Contacts.empty()) {
      name = ReplaceAll(name, ContactSign, "");
    } else if (name.find(ContactSign) == name.npos) {
      name.insert(0, ContactSign);
    }
    name = ReplaceAll(name, oldSign, "");
  }

  // The tree keeps a reference to this system, so the system must outlive the brains that hold its
  // trees.
  void BuildTree(ComponentAddedEvent&, BotNode& bot) { bot.Brain->Tree = std::make_shared<Tree>(*this); }

  void Tick(FixedUpdateEvent&, DrivingNode& bot, WeaponsOf weapons) {
    const auto armed = std::ranges::find_if(weapons, [](WeaponNode& weapon) { return weapon.Targeting() != nullptr; });
    if (armed == weapons.end()) return Stop(bot);
    // The leaves use the Rigidbody without checking it, for example in IsTurning, so the tree must
    // not run without one.
    if (!bot.Body->Rigidbody || !bot.Brain->Tree || !RefreshTarget(bot)) return;
    // This copy keeps the tree alive until the tick is over, even if a leaf causes the brain to
    // lose it. The cast below relies on BuildTree having stored a Tree.
    std::shared_ptr<TaskNode> tree = bot.Brain->Tree;
    static_cast<Tree&>(*tree).TickFor({&bot, &*armed});
    SendControlChange(bot);
  }

  void CentreTurretOfStopped(ComponentRemovedEvent&, DrivingNode& bot, WeaponsOf weapons) {
    for (WeaponNode& weapon : weapons) CentreTurret({&bot, &weapon});
  }

 private:
  /// The complete behaviour of one bot. In every tick, the bot moves and fights.
  class Tree : public TaskNode {
   public:
    // Build runs while the tree is still being constructed. The leaves capture `this` there but
    // read `present` only when they are ticked.
    explicit Tree(BotBehaviourSystem& system) : system(system), root(Build()) {}
    void TickFor(const Pair& pair) {
      // Must be set before the tick, because the leaves read the bot and the weapon from here.
      present = pair;
      TaskNode::Tick();
    }

   private:
    TaskStatus OnUpdate() override { return root->Tick(); }

    TaskNodePointer Build() {
      return BehaviourTreeBuilder("Bot").PushComposite().Splice(Movement()).Splice(Combat()).End().Build();
    }

    BehaviourTreeBuilder Movement() {
      // The first branch that applies decides how the bot moves. Close to a wall it reverses for
      // 0.3 s. Behind another vehicle it reverses for 0.5 s and then stands for 3 s. With a wall
      // further ahead it stands while it is still turning, and once the turn has ended it drives
      // on. Otherwise it drives to its point.
      BehaviourTreeBuilder avoid("Bot avoids");
      avoid.PushSelector()
          .PushSequence()
          .Add(If([](BotNode& bot) { return bot.Brain->FrontClose; }))
          .PushTimed(0.3f)
          .Splice(Reverse())
          .End()
          .PushResumingSequence()
          .Add(If([](BotNode& bot) { return bot.Brain->FrontObstacle; }))
          .PushTimed(0.5f)
          .Splice(Reverse())
          .PushTimed(3)
          .Add(Move(0))
          .End()
          .PushSequence()
          .Add(If([](BotNode& bot) { return bot.Brain->FrontWall; }))
          .Add(If(&IsTurning))
          .Add(Move(0))
          .End()
          .Add(Do(&DriveTowardPoint))
          .End();

      BehaviourTreeBuilder movement("Bot moves");
      // TurnTowardPoint comes before the avoiding branch, because reversing may flip the turn
      // axis. The axis has to be set afresh in each tick; otherwise repeated flips would give 1,
      // -1, 1 and so on. The probes run after a delay of 0.3 s, and their flags stay in BotBrain
      // until the next probe. An inactive bot falls through to the last branch, which sets both
      // axes to 0.
      movement.PushSelector()
          .PushSequence()
          .Add(If([](BotNode& bot) { return bot.Destination->Active; }))
          .PushComposite()
          .PushWithValue(0.3f)
          .Add(Do(&ProbeObstacle))
          .Add(Do(&ProbeFront))
          .End()
          .Add(Do(&TurnTowardPoint))
          .Splice(avoid)
          .End()
          .End()
          .PushComposite()
          .Add(Move(0))
          .Add(Do([](BotNode& bot) { bot.Chassis->TurnAxis = 0; }))
          .End()
          .End();
      return movement;
    }

    BehaviourTreeBuilder Combat() {
      BehaviourTreeBuilder aim("Bot aims");
      // A bot that is to miss turns its gun off the target, but only while the target is roughly
      // ahead. In other cases the second branch turns the gun towards the target and fires
      // according to the stored CanHit.
      aim.PushSelector()
          .PushSequence()
          .Add(If([](BotNode& bot) { return bot.Combat->MissRoll; }))
          .Add(IfPair(&TargetAhead))
          .Add(DoPair(&AimTurretOff))
          .End()
          .PushComposite()
          .Add(DoPair(&TurnTurretToward))
          .Add(Do([](BotNode& bot) { bot.Combat->Fire = bot.Combat->CanHit; }))
          .End()
          .End();

      BehaviourTreeBuilder combat("Bot fights");
      // While the bot is engaged, the roll for a miss and the hit test come after 1 s and the
      // check of the line of fire after 3 s, while aiming goes on in the ticks between. A bot that
      // is not engaged centres its turret, which also clears Fire.
      combat.PushSelector()
          .PushSequence()
          .Add(If([](BotNode& bot) { return bot.Combat->Engaged; }))
          .PushComposite()
          .PushWithValue(1)
          .Add(Do([](BotNode& bot) { RollMiss(bot); }))
          .Add(DoPair([this](const Pair& pair) { pair.Bot->Combat->CanHit = system.CanHitTarget(pair); }))
          .End()
          .PushWithValue(3)
          .Add(DoPair(&CheckLineOfFire))
          .End()
          .Splice(aim)
          .End()
          .End()
          .Add(DoPair([this](const Pair& pair) { system.CentreTurret(pair); }))
          .End();
      return combat;
    }

    BehaviourTreeBuilder Reverse() {
      BehaviourTreeBuilder reverse("Bot reverses");
      reverse.PushComposite().Add(Move(-1)).Add(Do(&FlipTurnWhenReversing)).End();
      return reverse;
    }

    // The leaves can keep `this`, because they are destroyed together with the tree.
    TaskNodePointer IfPair(std::function<bool(const Pair&)> test) {
      // Looks up `present` when the leaf runs, not when it is built, so the same leaf works with
      // the nodes of each new tick.
      return std::make_shared<ConditionNode>([this, test] { return test(present); });
    }
    TaskNodePointer DoPair(std::function<void(const Pair&)> action) {
      return std::make_shared<ActionNode>([this, action] { action(present); });
    }
    TaskNodePointer If(std::function<bool(BotNode&)> test) {
      return IfPair([test](const Pair& pair) { return test(*pair.Bot); });
    }
    TaskNodePointer Do(std::function<void(BotNode&)> action) {
      return DoPair([action](const Pair& pair) { action(*pair.Bot); });
    }
    TaskNodePointer Move(float input) {
      return Do([input](BotNode& bot) { bot.Chassis->MoveAxis = input; });
    }

    BotBehaviourSystem& system;
    Pair present;
    TaskNodePointer root;
  };

  /// Updates the body of the target. Returns false if the bot should follow a target but has none.
  static bool RefreshTarget(BotNode& bot) {
    IEntity* target = bot.Destination->Target();
    // Having no target is fine for a bot that drives to a fixed point. One that should follow an
    // entity skips the tick.
    if (!target) return !bot.Destination->FollowEntity;
    auto* body = target->TryGetComponentOf<RigidbodyComponent>();
    if (!body) return false;
    if (bot.Combat->TargetBody != body->Rigidbody) bot.Combat->TargetBody = body->Rigidbody;
    return true;
  }

  /// Stops a bot that has lost its gun.
  void Stop(BotNode& bot) {
    bot.Chassis->MoveAxis = bot.Chassis->TurnAxis = 0;
    SendControlChange(bot);
  }
  void SendControlChange(BotNode& bot) {
    BotBrain& brain = *bot.Brain;
    ChassisComponent& chassis = *bot.Chassis;
    // LastMoveInput and LastTurnInput hold what was sent last, so a bot that keeps its course
    // sends nothing. The axes are set to exactly -1, 0 or 1 here, which makes the exact comparison
    // reliable.
    if (chassis.MoveAxis == brain.LastMoveInput && chassis.TurnAxis == brain.LastTurnInput) return;
    chassis.EffectiveMoveAxis = chassis.MoveAxis;  // the event sends the effective axes to the server
    chassis.EffectiveTurnAxis = chassis.TurnAxis;
    ScheduleEventOfTypeOnNode<ChassisControlChangedEvent>(bot);
    brain.LastMoveInput = chassis.MoveAxis;
    brain.LastTurnInput = chassis.TurnAxis;
  }

  /// Casts rays forwards, side by side across the front of the hull, until `isFound` accepts a hit.
  template <class Found>
  static void ScanFront(BotNode& bot, float distance, int mask, Found&& isFound) {
    const Ref<BoxCollider>& bounds = bot.Colliders->BoundsCollider;
    Vector3 size = bounds->Size;
    Ref<Transform> transform = bounds->GetTransform();
    Vector3 forward = transform->Forward().Normalized();
    // Metres; the rays start inside the hull, so that they also hit obstacles that touch it.
    constexpr float inside = 0.5f;
    float halfWidth = size.X * 0.5f;
    // One ray per half metre: a hull 2 m wide gets rays at -1, -0.5, 0 and 0.5.
    for (float x = -halfWidth; x < halfWidth; x += 0.5f) {
      Vector3 origin = transform->TransformPoint({x, size.Y * 0.8f, size.Z * 0.5f}) - forward * inside;
      RaycastHit hit;
      if (!Physics::Raycast(origin, forward, hit, distance + inside, mask)) continue;
      // Turns the distance into one from the front of the hull. A hit 0.8 m from the ray's origin
      // is 0.3 m ahead, and one on an obstacle that touches the hull is about 0.
      hit.Distance -= inside;
      if (isFound(hit)) return;
    }
  }
  static void ProbeFront(BotNode& bot) {
    BotBrain& brain = *bot.Brain;
    brain.FrontWall = brain.FrontClose = false;
    ScanFront(bot, 2, LayerMasks::Ground, [&](const RaycastHit& hit) {
      // The normal's Y is the cosine of the slope, so surfaces steeper than 60 degrees count as
      // walls. Returning false lets the scan go on with the next ray.
      if (!(std::fabs(hit.Normal.Y) < 0.5f)) return false;  // ground, not a wall
      brain.FrontWall = true;
      brain.FrontClose = hit.Distance < 0.5f;
      return true;
    });
  }
  static void ProbeObstacle(BotNode& bot) {
    bot.Brain->FrontObstacle = false;
    // The assignment also returns true, which ends the scan at the first vehicle.
    ScanFront(bot, 1, LayerMasks::Vehicles, [&](const RaycastHit&) { return bot.Brain->FrontObstacle = true; });
  }
  static bool IsTurning(BotNode& bot) { return bot.Body->Rigidbody->AngularVelocity().Magnitude() > 0.1f; }

  // The target's position as seen from the turret: X is the distance to the side, positive on the
  // right, and Z the distance ahead. Empty while there is no target body.
  static std::optional<Vector3> TargetFromTurret(const Pair& pair) {
    const Ref<Rigidbody>& target = pair.Bot->Combat->TargetBody;
    if (!target) return {};
    return pair.Weapon->Turret->GameObject->GetTransform()->InverseTransformPoint(target->Position());
  }
  static bool TargetAhead(const Pair& pair) {
    auto target = TargetFromTurret(pair);
    return target && std::fabs(target->X) < 4 && target->Z > 0;
  }

  // With an Accuracy of 0.7, a draw of 0.8 makes the bot miss and a draw of 0.5 lets it aim
  // properly. The result holds until the next roll.
  static bool RollMiss(BotNode& bot) { return bot.Combat->MissRoll = Random::Value() > bot.Combat->Accuracy; }

  static void CheckLineOfFire(const Pair& pair) {
    BotCombat& combat = *pair.Bot->Combat;
    RayTargeting* targeting = pair.Weapon->Targeting();
    if (!combat.TargetBody || !targeting) return;
    Vector3 from = pair.Weapon->Turret->GameObject->GetTransform()->Position();
    // Aims at the centre of mass: the target's position is on the ground, where no shot hits.
    Vector3 way = combat.TargetBody->WorldCenterOfMass() - from;
    // The ray ends at the centre of mass. If it meets no target on the way, the line of fire
    // counts as blocked.
    bool isBlocked = !targeting->CastRay(from, way.Normalized(), way.Magnitude()).HasTargetHits();
    // Only a change is passed on, so repeated checks with the same result don't notify again.
    if (isBlocked == combat.LineOfFireBlocked) return;
    combat.LineOfFireBlocked = isBlocked;
    combat.NotifyChanged();
  }

  /// Whether the weapon would hit the bot's target if it fired now.
  bool CanHitTarget(const Pair& pair) {
    std::shared_ptr<IEntity> target = pair.Bot->Destination->TargetEntity.value_or(nullptr);
    TargetingRequestEvent request(Pools->TakeData().Reset());
    // The results are read right below, so the handlers of the request must have filled them in by
    // the time this call returns.
    ScheduleEventOnNode(request, *pair.Weapon);
    bool hits = std::ranges::any_of(request.Data->Results, [&](const RayTargetingResult* ray) {
      // Only the first target on a ray counts: if another vehicle stands in front of the bot's
      // target, that ray is no hit.
      return ray->HasTargetHits() && ray->TargetHits.front()->Entity == target;
    });
    return hits && !pair.Weapon->Entity->HasComponentOf<FireBlockMarker>();
  }

  // Turns a distance into full input or none. With a limit of 0.2, 0.5 gives 1, -0.5 gives -1 and
  // 0.1 gives 0. The dead zone keeps a bot that has reached its point from jerking to and fro.
  static float DeadZoneSign(double x, double limit) { return x > limit ? 1.0f : x < -limit ? -1.0f : 0.0f; }
  static Vector3 PointFromBody(BotNode& bot) {
    return bot.Body->Transform()->InverseTransformPoint(bot.Brain->TargetPoint);
  }
  // A point behind the bot gives -1, so the bot backs towards it while TurnTowardPoint turns the
  // hull.
  static void DriveTowardPoint(BotNode& bot) { bot.Chassis->MoveAxis = DeadZoneSign(PointFromBody(bot).Z, 0.2); }
  static void TurnTowardPoint(BotNode& bot) { bot.Chassis->TurnAxis = DeadZoneSign(PointFromBody(bot).X, 0.2); }
  static void FlipTurnWhenReversing(BotNode& bot) {
    Vector3 velocity = bot.Body->Transform()->InverseTransformDirection(bot.Body->Rigidbody->Velocity());
    const auto* chassis = bot.Entity->TryGetComponentOf<ChassisConfigComponent>();
    const bool isInverted = chassis && chassis->InvertTurnInReverse;
    // Waits until the hull really rolls backwards at 1 m/s or more; a bot that is still braking
    // keeps its normal steering.
    if (isInverted && velocity.Z <= -1) bot.Chassis->TurnAxis = -bot.Chassis->TurnAxis;
  }

  static float SignOf(float x) { return DeadZoneSign(x, 0); }
  static void TurnTurretToward(const Pair& pair) {
    if (auto target = TargetFromTurret(pair)) pair.Weapon->State->InputAxis = SignOf(target->X);
  }
  /// Misses the target on purpose: turns the turret away from the target before the bot fires.
  static void AimTurretOff(const Pair& pair) {
    auto target = TargetFromTurret(pair);
    if (!target) return;
    TurretState& turret = *pair.Weapon->State;
    turret.AutoCentre = false;
    // Fires once the target is more than 3 m to the side. For a target 1 m to the right the axis
    // is -1, so the gun turns left and holds fire; at 3.5 m it stops and shoots past. From 4 m on,
    // TargetAhead fails and the bot aims normally again.
    pair.Bot->Combat->Fire = std::fabs(target->X) > 3;
    turret.InputAxis = pair.Bot->Combat->Fire ? 0 : -SignOf(target->X);
  }
  void CentreTurret(const Pair& pair) {
    TurretState& turret = *pair.Weapon->State;
    // Has to be read before the reset below. This runs in each tick of a bot that is not engaged,
    // and a turret already at rest must not send an event each time.
    bool wasMoved = turret.Angle != 0 || turret.EffectiveAxis != 0;
    turret.InputAxis = turret.EffectiveAxis = turret.Angle = 0;
    pair.Bot->Combat->Fire = false;
    if (wasMoved) ScheduleEventOfTypeOnNode<TurretControlChangedEvent>(*pair.Weapon);
  }

  static inline Injected<TargetingPools> Pools;
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, BotBehaviourSystem);

}  // namespace game
