/*
 * Watches the track and body contacts of each vehicle after every fixed step and sends an event
 * when their number rises. The event carries the velocity from before the impact and a kind
 * derived from the contact normals. Set-up records the contacts that already exist, and a flag in
 * the state holds back further reports until contact is lost.
 */
#include "battle/vehicle/contacts/impact_report.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/track.h"
#include "framework/system.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(CollisionHolderComponent);

void CollisionHolderComponent::OnCollisionExit(const platform::Collision& ended) {
  // The holder keeps a single collision, so the end of contact with some other collider must not
  // clear it.
  if (Collision && Collision->Collider == ended.Collider) Collision.reset();
}

namespace {

/// The contacts and the velocity of a vehicle after the last step.
struct ImpactState : PlainComponent {
  int TrackContacts = 0, BodyContacts = 0;
  bool Reported = true;  // no further report until a contact ends
  Vector3 LastVelocity;
};

/// Reports landings and crashes. After a report, the vehicle has to lose contact before the next one.
class ImpactReportSystem : public EntityLookup {
 public:
  struct ShownNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<BodyObjectComponent> Body;
    Has<TracksComponent> Tracks;
  };
  struct ContactNode : Node {
    Has<TracksComponent> Tracks;
    Has<CollisionHolderComponent> Holder;
    Has<RigidbodyComponent> Body;
    Has<ChassisConfigComponent> Config;
    Has<ImpactState> State;
  };
  ImpactReportSystem() {
    On<&ImpactReportSystem::SetUpImpactState>();
    On<&ImpactReportSystem::CheckContacts>();
  }

  void SetUpImpactState(ComponentAddedEvent&, ShownNode& vehicle) {
    Ref<CollisionHolderComponent> holder = vehicle.Body->GameObject->GetComponent<CollisionHolderComponent>();
    // The holder lives on the body's object. The entity needs it as a component too, or
    // `ContactNode` would not match.
    if (!vehicle.Entity->HasComponentOf<CollisionHolderComponent>()) vehicle.Entity->AddComponent(holder);
    // Parts can be shown again, and the counts of an earlier body must not remain.
    vehicle.Entity->RemoveComponentIfPresent<ImpactState>();
    vehicle.Entity->AddComponentOf<ImpactState>([&](auto& state) {
      // Starting from the present counts keeps a vehicle that is set up on the ground from
      // reporting a landing at once.
      state.TrackContacts = vehicle.Tracks->ContactCount();
      state.BodyContacts = holder->ContactCount();
    });
  }

  void CheckContacts(AfterFixedStepEvent&, ContactNode& vehicle) {
    if (!vehicle.Body->Rigidbody) return;
    ImpactState& state = *vehicle.State;
    // A copy, because the next lines overwrite the state while the comparison needs the previous
    // step.
    ImpactState last = state;
    state.BodyContacts = vehicle.Holder->ContactCount();
    state.TrackContacts = vehicle.Tracks->ContactCount();
    state.LastVelocity = vehicle.Body->Rigidbody->Velocity();
    if (state.TrackContacts > last.TrackContacts) {
      // The velocity of the previous step is passed on, since the impact has already changed the
      // current one.
      ReportImpact(vehicle, last.LastVelocity, true);
    } else if (state.BodyContacts > last.BodyContacts && state.TrackContacts == 0) {
      // The hull counts only while no track ray has contact; otherwise a bump during normal
      // driving would be reported.
      ReportImpact(vehicle, last.LastVelocity, false);
    } else if (state.TrackContacts < last.TrackContacts || (state.BodyContacts == 0 && state.TrackContacts == 0)) {
      // Losing some track contacts is enough. If the ray contacts go 0, 3, 5, only the first rise
      // is reported; after a drop to 4, a rise to 5 is reported again.
      state.Reported = false;
    }
  }

 private:
  struct Contact {
    Vector3 Normal;
    bool IsVehicle = false;
  };

  void ReportImpact(ContactNode& vehicle, const Vector3& velocity, bool fromTracks) {
    if (vehicle.State->Reported) return;
    Contact contact = fromTracks ? TrackContact(vehicle) : BodyContact(*vehicle.Holder);
    ImpactReportEvent report;
    // Only the part of the velocity along the normal counts: (10, -5, 0) on level ground gives 25.
    report.NormalSpeedSquared = Vector3::Project(velocity, contact.Normal).SqrMagnitude();
    report.Kind = ClassifyImpact(contact, fromTracks);
    report.Velocity = velocity;
    // Only hits by the hull can be of this kind, so the holder's collision is the one being
    // reported.
    if (report.Kind == ImpactKind::SlopeHit && HasLiveOtherBody(*vehicle.Holder)) {
      report.OtherTransform = vehicle.Holder->Collision->Transform;
    }
    ScheduleEvent(report, *vehicle.Entity);
    vehicle.State->Reported = true;
  }

  static ImpactKind ClassifyImpact(const Contact& contact, bool fromTracks) {
    if (contact.IsVehicle) return ImpactKind::Vehicle;
    // The angle is 0 on flat ground and 90 at an upright wall. The limits 30 and 70 belong to the
    // outer kinds, and a slope of 45 depends on whether the tracks or the hull touched it.
    // Vehicles are sorted out before, whatever their angle.
    float angle = Vector3::Angle(contact.Normal, Vector3::Up);
    if (angle <= 30) return ImpactKind::Level;
    if (angle >= 70) return ImpactKind::Wall;
    return fromTracks ? ImpactKind::SlopeLanded : ImpactKind::SlopeHit;
  }

  static Contact BodyContact(const CollisionHolderComponent& holder) {
    Contact contact;
    // Without a stored collision, the normal stays zero and no vehicle is assumed.
    if (!holder.Collision) return contact;
    Vector3 sum;
    for (const CollisionContact& point : holder.Collision->Contacts) {
      sum += point.Normal;
      // One contact with a vehicle is enough to mark the whole impact.
      contact.IsVehicle |= IsVehicle(Physics::GetColliderByInstanceID(point.OtherColliderId));
    }
    contact.Normal = sum.Normalized();
    return contact;
  }

  static Contact TrackContact(ContactNode& vehicle) {
    Contact contact;
    Vector3 sum;
    const TracksComponent& tracks = *vehicle.Tracks;
    // The index runs over the left rays and is used for both sides, so the right track needs at
    // least as many.
    for (std::size_t i = 0; i < tracks.Left.Rays.size(); ++i) {
      for (const SuspensionRay* ray : {&tracks.Left.Rays[i], &tracks.Right.Rays[i]}) {
        if (!ray->HasContact) continue;
        sum += ray->Hit.Normal;
        contact.IsVehicle |= IsVehicle(ray->Hit.Collider);
      }
    }
    // The sum gives a mean direction: one ray on flat ground and one on an upright wall give 45
    // degrees, a slope.
    contact.Normal = sum.Normalized();
    return contact;
  }

  static bool IsVehicle(const Ref<Collider>& collider) {
    return collider && collider->GetGameObject()->Layer == ObjectLayers::Vehicles;
  }
  static bool HasLiveOtherBody(const CollisionHolderComponent& holder) {
    // The collision can outlast the other body, and plain scenery has no rigid body, so both are
    // checked.
    return holder.Collision && holder.Collision->Rigidbody;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, ImpactReportSystem);

}  // namespace game
