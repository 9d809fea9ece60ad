/*
 * Gives companions a body, keeps that body near its owner by physics forces, and turns it towards
 * a target. The spawn system waits until the owner is ready, then builds the body and adds
 * CompanionAnchorComponent, which the other handlers need before they act on a companion. The body
 * system reads the anchor, the settings and the shared target in each physics step. The aim system
 * writes that target, on the client that drives the owner. When the owner is gone, a release
 * marker is added and the active marker is taken away.
 */
#include "model/vehicle/companion.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/world/objects/keyed_spawning.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

// Compares the identity of the entities. A companion without the reference component, or with an
// empty reference, belongs to no one.
bool OwnerReferenceComponent::IsOwner(const IEntity& vehicle, const IEntity& companion) {
  const auto* reference = companion.TryGetComponentOf<OwnerReferenceComponent>();
  return reference && reference->OwnerEntity.get() == &vehicle;
}

namespace {

/// Creates the bodies of companions, and releases companions whose owner was removed.
class CompanionSpawnSystem : public EntityLookup {
 public:
  // The three exclusions end the frame-by-frame attempts: a finished companion has an anchor and a
  // root, and an entity with PrefabMissingMarker is not tried again.
  struct NewNode : Node {
    Has<OwnerReferenceComponent> Reference;
    Lacks<CompanionAnchorComponent> HasNoBody;
    Lacks<SpawnedRootComponent> IsNothingElse;
    Lacks<PrefabMissingMarker> CanHaveOne;
  };
  struct VariantNode : Node {
    Has<PrefabVariantComponent> Look;
  };
  struct LibraryNode : Node {
    Has<PrefabLibraryComponent> Library;
  };
  struct AnchoredNode : Node {
    Has<CompanionAnchorComponent> Anchor;
  };
  struct ReleasedNode : Node {
    Has<CompanionReleasedMarker> IsReleased;
  };

  CompanionSpawnSystem() {
    On<&CompanionSpawnSystem::SpawnCompanion>();
    On<&CompanionSpawnSystem::ReleaseWhenOwnerGone>();
    On<&CompanionSpawnSystem::SendCompanionSignal>();
    On<&CompanionSpawnSystem::MarkActive>();
    On<&CompanionSpawnSystem::UnmarkActive>();
  }

  /// Waits for the owner, which can arrive later than the companion.
  void SpawnCompanion(FrameEvent&, NewNode& companion, Self<Optional<VariantNode>> variant, All<LibraryNode> map) {
    IEntity& owner = *companion.Reference->OwnerEntity;
    if (!IsThere(owner)) return;
    // A variant with another text than "winter" gets the ordinary body.
    bool isVariant = variant && variant->Look->Variant == PrefabKeys::VariantText;
    Ref<GameObject> clone = PrefabKeys::Copy(
        *map->Library, isVariant ? PrefabKeys::CompanionVariant : PrefabKeys::Companion, *companion.Entity);
    if (!clone) return;
    Ref<Rigidbody> body = clone->GetComponent<Rigidbody>();
    companion.Entity->AddComponentOf<RigidbodyComponent>([&](auto& own) { own.Rigidbody = body; });
    body->GetComponent<EntityBehaviour>()->AttachEntity(*companion.Entity);
    body->GetGameObject()->AddComponent<EntityLink>()->Bind(*companion.Entity);  // shots hit it
    // The owner may have no rigid body. The companion then stays where its prefab was copied, and
    // its anchor has no body to follow.
    auto* ownerBody = owner.TryGetComponentOf<RigidbodyComponent>();
    if (auto* settings = companion.Entity->TryGetComponentOf<CompanionSettings>(); settings && ownerBody) {
      settings->Mend();
      PhysicsUtil::SetPositionSafe(*clone->GetTransform(), ownerBody->Rigidbody->Position() + settings->Offset);
    }
    // Added after the body has been placed, because the anchor completes the node of
    // CompanionBodySystem. Forces therefore start from the position beside the owner.
    companion.Entity->AddComponentOf<CompanionAnchorComponent>([&](CompanionAnchorComponent& anchor) {
      anchor.Owner = owner.Share();
      if (ownerBody) anchor.OwnerBody = ownerBody->Rigidbody;
    });
    companion.Entity->AddComponent(std::make_shared<SpawnedRootComponent>(clone));
    companion.Entity->AddComponentOf<SceneObjectComponent>([&](auto& model) { model.GameObject = clone; });
  }

  // An owner that is alive but has lost its PartsShownMarker counts as gone too. The absent check
  // matters because the test runs in each physics step.
  void ReleaseWhenOwnerGone(FixedUpdateEvent&, AnchoredNode& companion) {
    if (!IsThere(*companion.Anchor->Owner)) companion.Entity->AddComponentIfAbsent<CompanionReleasedMarker>();
  }

  // Passes the link on as CompanionReadyEvent, which MarkActive turns into the marker. Both steps
  // need the anchor, so a companion without a body is not marked.
  void SendCompanionSignal(CompanionLinkedEvent&, AnchoredNode& companion) {
    ScheduleEventOfTypeOnNode<CompanionReadyEvent>(companion);
  }
  void MarkActive(CompanionReadyEvent&, AnchoredNode& companion) {
    companion.Entity->AddComponentIfAbsent<CompanionActiveMarker>();
  }
  void UnmarkActive(ComponentAddedEvent&, ReleasedNode& companion) {
    companion.Entity->RemoveComponentIfPresent<CompanionActiveMarker>();
  }

 private:
  static bool IsThere(const IEntity& owner) { return owner.IsAlive() && owner.HasComponentOf<PartsShownMarker>(); }
};

/// Moves companions towards their owners by forces.
class CompanionBodySystem : public EntityLookup {
 public:
  struct CompanionNode : Node {
    Has<CompanionAnchorComponent> Anchor;
    Has<RigidbodyComponent> Body;
    Has<CompanionSettings> Settings;
  };

  CompanionBodySystem() { On<&CompanionBodySystem::Step>(); }

  // Pulls, rights and turns the body, in that order. Righting happens even without an owner or a
  // target.
  void Step(FixedUpdateEvent&, CompanionNode& companion) {
    if (!companion.Body->Rigidbody) return;  // the companion was destroyed, and its model has faded
    companion.Settings->Mend();
    const CompanionAnchorComponent& anchor = *companion.Anchor;
    Rigidbody& body = *companion.Body->Rigidbody;
    bool hasOwner = anchor.Owner->IsAlive() && anchor.OwnerBody;
    // While the owner lives, its body is followed. After that, the companion still follows what is
    // left of the body, unless StopWhenOwnerLost is set.
    if (hasOwner || (!companion.Settings->StopWhenOwnerLost && anchor.OwnerBody)) {
      PullToAnchor(body, *companion.Settings, anchor);
    }
    RightBody(body);

    auto* target = companion.Entity->TryGetComponentOf<CompanionTargetComponent>();
    auto* targetBody = target && target->Target ? target->Target->TryGetComponentOf<RigidbodyComponent>() : nullptr;
    // Added for a target, it aims half a unit above the body's position. Subtracted from the
    // owner's forward direction, it makes the companion look slightly down: (0, 0, 1) becomes (0,
    // -0.5, 1) before normalizing, about 27 degrees below the horizon.
    constexpr Vector3 rise{0, 0.5f, 0};
    if (targetBody && targetBody->Rigidbody) {
      TurnToward(body, (targetBody->Rigidbody->Position() + rise - body.Position()).Normalized());
    } else if (hasOwner) {
      TurnToward(body, (anchor.OwnerBody->GetTransform()->Forward() - rise).Normalized());
    }
  }

 private:
  static void PullToAnchor(Rigidbody& body, const CompanionSettings& settings, const CompanionAnchorComponent& anchor) {
    Vector3 way = anchor.OwnerBody->GetTransform()->Position() + settings.Offset - body.Position();
    float distance = way.Magnitude();
    // Within one unit there is no pull, so the companion can hover loosely. The return also keeps
    // the division below away from zero.
    if (distance <= 1) return;
    // The pull grows with distance up to a limit. With a PullGain of 100 and a MaxPullForce of
    // 250, a distance of 2 gives 200, and a distance of 3 gives 250 instead of 300.
    float force = Mathf::Clamp(distance * settings.PullGain, 0, settings.MaxPullForce);
    PhysicsUtil::AddForceSafe(body, way / distance * force);
  }

  /// Applies the torque if the axis points down. The steeper the axis, the stronger the torque.
  static bool TryRightAxis(Rigidbody& body, const Vector3& axis, const Vector3& torque) {
    float down = -Vector3::Dot(Vector3::Up, axis);
    if (down <= 0) return false;
    PhysicsUtil::AddRelativeTorqueSafe(body, torque * down);
    return true;
  }
  // Treats roll and pitch separately. For each, one end of the axis is tried and then the opposite
  // end with the opposite torque, so at most one of the pair acts, and a level axis gets none.
  // Torque scales with mass: a right side that points 30 degrees down gives 0.5 * 5 = 2.5 times
  // the mass.
  static void RightBody(Rigidbody& body) {
    Vector3 right = body.GetTransform()->Right(), forward = body.GetTransform()->Forward();
    float roll = 5 * body.Mass(), pitch = 3 * body.Mass();
    if (!TryRightAxis(body, right, {0, 0, roll})) TryRightAxis(body, -right, {0, 0, -roll});
    if (!TryRightAxis(body, forward, {-pitch, 0, 0})) TryRightAxis(body, -forward, {pitch, 0, 0});
  }

  // Expects a direction of length one. The strength is 2 times the mass when the body already
  // faces it, 6 times at a right angle and 10 times when it faces away. It does not fall to zero,
  // so the body keeps swinging gently around the direction.
  static void TurnToward(Rigidbody& body, const Vector3& direction) {
    Ref<Transform> transform = body.GetTransform();
    float strength = 4 * body.Mass() * (1.5f - Vector3::Dot(transform->Forward(), direction));
    float yaw = Vector3::Dot(transform->Right(), direction) >= 0 ? strength : -strength;
    PhysicsUtil::AddTorqueSafe(body, {0, yaw, 0});
    // A direction below the body gives a positive pitch, which lowers the nose. Unlike the yaw,
    // the result is limited to fixed values that do not grow with mass: at most 4 downwards and 2
    // upwards.
    float pitch = Vector3::Dot(-transform->Up(), direction) >= 0 ? strength : -strength;
    body.AddRelativeTorque({Mathf::Clamp(pitch, -2, 4), 0, 0});
  }
};

/// Turns armed companions towards their locked target. The client that controls the owner shares the target.
class CompanionAimSystem : public EntityLookup {
 public:
  struct AimingNode : Node {
    Has<CompanionAnchorComponent> Anchor;
    Has<TargetLock> Lock;
  };

  CompanionAimSystem() {
    On<&CompanionAimSystem::FaceTarget>();
    On<&CompanionAimSystem::LoseTarget>();
  }

  void FaceTarget(ComponentAddedEvent&, AimingNode& companion) {
    if (!IsDrivenHere(*companion.Anchor->Owner)) return;
    // The old target is removed first, so that a new lock replaces it as a fresh component.
    companion.Entity->RemoveComponentIfPresent<CompanionTargetComponent>();
    companion.Entity->AddComponentOf<CompanionTargetComponent>(
        [&](auto& facing) { facing.Target = companion.Lock->Target; });
  }
  // Without the target component, the body system turns the companion to the owner's heading
  // again.
  void LoseTarget(ComponentRemovedEvent&, AimingNode& companion) {
    if (IsDrivenHere(*companion.Anchor->Owner)) companion.Entity->RemoveComponentIfPresent<CompanionTargetComponent>();
  }

 private:
  // IsAlive is tested first, so a removed owner is not passed on to BotBrain.
  static bool IsDrivenHere(const IEntity& owner) { return owner.IsAlive() && BotBrain::IsDrivenHere(owner); }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, CompanionAimSystem);
INSTALL("BattleInstaller.RegisterWorldSystems", 500, CompanionSpawnSystem);
INSTALL("BattleInstaller.RegisterWorldSystems", 500, CompanionBodySystem);

}  // namespace game
