/*
 * Keeps pairs of linked zones marked with AreaInside or AreaOutside, depending on where a watched
 * object is. LinkZones stores both zones of a pair in a list on the first one, and the fixed and
 * frame updates then test the watched position against the colliders in that list. When the
 * watched node goes, the living zones are set back to outside.
 */
#include "fx/area_zones.h"

#include "framework/system.h"
#include "platform/physics/physics.h"

namespace game {

REGISTER(AreaZone);

// Casts a ray from the point to the centre of the box and relies on a ray that starts within the
// collider not hitting it. In a sphere of radius 1 around the origin, the point (0.9, 0.9, 0)
// passes the box test, but its ray meets the surface after about 0.27, so it is outside.
bool AreaZones::IsInside(const Vector3& point, const Collider& collider) {
  const Bounds box = collider.Bounds();
  if (!box.Contains(point)) return false;
  const Vector3 way = box.Center - point;
  RaycastHit hit;
  return !collider.Raycast(Ray(point, way), hit, way.Magnitude());
}

template <class From, class To>
static void Change(IEntity& zone) {
  // A zone that is already in the wanted state lacks `From`, so repeated calls change nothing.
  if (!zone.HasComponentOf<From>()) return;
  zone.RemoveComponentOf<From>();
  zone.AddComponentOf<To>();
}
void AreaZones::SetInside(IEntity& zone, bool isInside) {
  isInside ? Change<AreaOutside, AreaInside>(zone) : Change<AreaInside, AreaOutside>(zone);
}

namespace {

class AreaZoneSystem : public EntityLookup {
 public:
  struct PairNode : Node {
    Has<AreaZone> Zone;
    Has<SecondAreaZone> Second;
  };
  struct ListNode : Node {
    Has<AreaZoneList> List;
  };
  struct WatchedNode : Node {
    Has<AreaWatched> Watched;
  };

  AreaZoneSystem() {
    On<&AreaZoneSystem::LinkZones>();
    On<&AreaZoneSystem::UpdateMembership<FixedUpdateEvent>>();
    On<&AreaZoneSystem::UpdateMembership<FrameEvent>>();
    On<&AreaZoneSystem::ResetMembership>();
  }

  void LinkZones(ComponentAddedEvent&, PairNode& first) {
    IEntity& second = *first.Second->Zone;
    AreaZoneList list;
    // Both zones get AreaOutside before the list is added, because SetInside can only swap a
    // component that is already there.
    AddZoneEntry(*first.Zone, *first.Entity, list);
    AddZoneEntry(second.GetComponentOf<AreaZone>(), second, list);
    first.Entity->AddComponent(std::make_shared<AreaZoneList>(std::move(list)));
  }
  template <class Event>
  void UpdateMembership(Event&, ListNode& zones, All<WatchedNode> watched) {
    const Vector3 point = watched->Watched->Transform->Position();
    for (const AreaZoneEntry& entry : Living(zones)) {
      AreaZones::SetInside(*entry.Entity, AreaZones::IsInside(point, *entry.Collider));
    }
  }
  void ResetMembership(ComponentRemovedEvent&, WatchedNode&, All<NodeList<ListNode>> lists) {
    for (ListNode& zones : lists) {
      for (const AreaZoneEntry& entry : Living(zones)) AreaZones::SetInside(*entry.Entity, false);
    }
  }

 private:
  /// A copy: the list changes with what its zones are told.
  static std::vector<AreaZoneEntry> Living(const ListNode& zones) {
    std::vector<AreaZoneEntry> entries = zones.List->Entries;
    // The shared pointer keeps the entity object in memory after its deletion, so IsAlive has to
    // be asked as well.
    std::erase_if(entries, [](const AreaZoneEntry& entry) { return !entry.Collider || !entry.Entity->IsAlive(); });
    return entries;
  }
  static void AddZoneEntry(const AreaZone& zone, IEntity& entity, AreaZoneList& list) {
    list.Entries.push_back({zone.Collider, entity.Share()});
    entity.AddComponentOf<AreaOutside>();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, AreaZoneSystem);

}  // namespace game
