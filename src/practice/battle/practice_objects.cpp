/*
 * Hands out ids for entities that are shared during a battle, and takes the entities away again
 * after a time, when their owner leaves, or after a destruction effect. Each way of sharing ends
 * in ShareAs, which chooses between one viewer and everybody. The delayed removals keep the id and
 * not a reference, because the entity can be gone by then.
 */
#include "practice/battle/practice_objects.h"

#include "battle/vehicle/vehicle_state.h"
#include "model/groups.h"

namespace game {

BATTLE_TOPIC(150, PracticeObjects);

// Runs through the places 500 to 999 and then starts again: a count of 499 gives 999, a count of
// 500 gives 500. At least one of them must be free, or the search would not end.
EntityId PracticeObjects::FreeId() {
  constexpr int firstId = 500, ids = 500;
  const auto next = [this] { return Battle.IdOf(firstId + count++ % ids); };
  EntityId id = next();
  while (Stage.Find(id)) id = next();  // an early id can be in use: an untouched barrel stays for the whole battle
  return id;
}

ServerEntity& PracticeObjects::ShareAs(EntityId id, std::vector<ComponentPointer> components, std::string text,
                                       EntityId player) {
  return player == 0 ? Stage.Share(id, std::move(components), std::move(text))
                     : Stage.ShareWith(player, id, std::move(components), std::move(text));
}

ServerEntity& PracticeObjects::Share(std::vector<ComponentPointer> components, std::string text, EntityId player) {
  return ShareAs(FreeId(), std::move(components), std::move(text), player);
}

ServerEntity& PracticeObjects::ShareFor(double seconds, std::vector<ComponentPointer> components, std::string text,
                                        EntityId player) {
  ServerEntity& object = Share(std::move(components), std::move(text), player);
  Later.After(seconds, [this, id = object.Id()] { Stage.Unshare(id); });
  return object;
}

ServerEntity& PracticeObjects::ShareOwn(const PracticeFighter& person, int place,
                                        std::vector<ComponentPointer> components, std::string text, bool isForAll) {
  const EntityId player = isForAll ? 0 : person.PlayerId(), id = person.Number == 1 ? Battle.IdOf(place) : FreeId();
  // One person can keep several entities, so each is a separate entry under the same number.
  owned.emplace(person.Number, id);
  return ShareAs(id, std::move(components), std::move(text), player);
}

void PracticeObjects::OnGone(PracticeFighter& left) {
  const auto [begin, end] = owned.equal_range(left.Number);
  for (auto own = begin; own != end; ++own) Stage.Unshare(own->second);
  owned.erase(begin, end);
}

void PracticeObjects::Vanish(EntityId object) {
  constexpr double fade = 1;  // seconds
  ServerEntity* gone = Stage.Find(object);
  // A second call during the fade ends here, so the removal is scheduled once.
  if (!gone || gone->HasComponentOf<DestroyedComponent>()) return;
  // The client treats a vehicle with a destroyed part as a wreck, so the object is separated from the vehicle first.
  Stage.Remove<VehicleGroupComponent>(*gone);
  Stage.Add(*gone, Make<DestroyedComponent>());
  Later.After(fade, [this, object] { Stage.Unshare(object); });
}

}  // namespace game
