/*
 * Tracks whether the camera is inside zones that are linked in pairs, and stores the answer as one
 * of two components on each zone's entity. A pair is linked when its second zone is found,
 * whichever of the two appears first. The resulting list sits on the first entity and drives the
 * test in fixed updates and frames. When the camera component goes, the listed zones return to the
 * outside state.
 */
#include "extras/fx/screen/camera_zones.h"

#include "battle/camera/camera_component.h"
#include "framework/system.h"
#include "platform/physics/physics.h"

namespace game {

REGISTER(AreaZone);
REGISTER(SecondAreaZone);

// The box is a cheap first test. A point at (0.9, 0.9, 0.9) is in the box of a unit sphere around
// the origin, but the ray to the centre, 1.56 long, hits the surface after 0.56, so the point is
// outside.
bool AreaZones::IsInside(const Vector3& point, const Collider& collider) {
  const Bounds box = collider.Bounds();
  if (!box.Contains(point)) return false;
  const Vector3 way = box.Center - point;
  RaycastHit hit;
  return !collider.Raycast(Ray(point, way), hit, way.Magnitude());
}

template <class From, class To>
static void Change(IEntity& zone) {
  // An unchanged state ends here, so handlers of the state components run only on a real change.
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
  struct ZoneNode : Node {
    Has<AreaZone> Zone;
  };
  struct PairNode : ZoneNode {
    Has<SecondAreaZone> Second;
    // Linking adds the list, so a linked pair no longer matches and cannot be linked twice.
    Lacks<AreaZoneList> IsNew;

    bool Wants(const ZoneNode& zone) const { return Second->Zone == &*zone.Zone; }
  };
  struct ListNode : Node {
    Has<AreaZoneList> List;
  };
  struct WatchedNode : Node {
    Has<CameraComponent> View;
  };

  AreaZoneSystem() {
    On<&AreaZoneSystem::LinkZones>();
    On<&AreaZoneSystem::LinkLateZone>();
    On<&AreaZoneSystem::UpdateMembership>();
    On<&AreaZoneSystem::ResetMembership>();
  }

  void LinkZones(ComponentAddedEvent&, PairNode& first, All<NodeList<ZoneNode>> zones) {
    for (ZoneNode& second : zones) {
      if (first.Wants(second)) return Link(first, second);
    }
  }
  void LinkLateZone(ComponentAddedEvent&, ZoneNode& second, All<NodeList<PairNode>> pairs) {
    for (PairNode& first : pairs) {
      if (first.Wants(second)) return Link(first, second);
    }
  }
  void UpdateMembership(AnyOf<FixedUpdateEvent, FrameEvent>, ListNode& zones, All<WatchedNode> watched) {
    const Vector3 point = watched->View->Camera->GetTransform()->Position();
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
  /// Returns a copy of the zones that still exist. The copy is needed because handlers of the zones change the list.
  static std::vector<AreaZoneEntry> Living(const ListNode& zones) {
    std::vector<AreaZoneEntry> entries = zones.List->Entries;
    // The shared pointer keeps the entity object in memory after its removal from the game, so a
    // null test would not be enough for it.
    std::erase_if(entries, [](const AreaZoneEntry& entry) { return !entry.Collider || !entry.Entity->IsAlive(); });
    return entries;
  }
  static void Link(PairNode& first, ZoneNode& second) {
    AreaZoneList list;
    AddZoneEntry(*first.Zone, *first.Entity, list);
    AddZoneEntry(*second.Zone, *second.Entity, list);
    // The list comes last: once it is there, updates can reach both zones, and these need their
    // initial state by then.
    first.Entity->AddComponent(std::make_shared<AreaZoneList>(std::move(list)));
  }
  static void AddZoneEntry(const AreaZone& zone, IEntity& entity, AreaZoneList& list) {
    list.Entries.push_back({zone.Collider, entity.Share()});
    // SetInside only swaps states, so a zone must start with one.
    entity.AddComponentOf<AreaOutside>();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, AreaZoneSystem);

}  // namespace game
