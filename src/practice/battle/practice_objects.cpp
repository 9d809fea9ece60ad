#include "practice/battle/practice_objects.h"

#include "battle/vehicle/vehicle_state.h"
#include "model/groups.h"

namespace game {

BATTLE_TOPIC(150, PracticeObjects);

ServerEntity& PracticeObjects::Share(std::vector<ComponentPointer> components, std::string text) {
  constexpr int firstId = 500, ids = 400;
  const auto next = [this] { return Battle.IdOf(firstId + count++ % ids); };
  EntityId id = next();
  while (Client.Find(id)) id = next();  // an early id can be in use: an untouched barrel stays for the whole battle
  return Client.Share(id, std::move(components), std::move(text));
}

ServerEntity& PracticeObjects::ShareFor(double seconds, std::vector<ComponentPointer> components, std::string text) {
  ServerEntity& object = Share(std::move(components), std::move(text));
  Later.After(seconds, [this, id = object.Id()] { Client.Unshare(id); });
  return object;
}

void PracticeObjects::Vanish(EntityId object) {
  constexpr double fade = 1;  // seconds
  ServerEntity* gone = Client.Find(object);
  if (!gone || gone->HasComponentOf<DestroyedComponent>()) return;
  // The client treats a vehicle with a destroyed part as a wreck, so the object is separated from the vehicle first.
  if (gone->HasComponentOf<VehicleGroupComponent>()) Client.Remove<VehicleGroupComponent>(*gone);
  Client.Add(*gone, Make<DestroyedComponent>());
  Later.After(fade, [this, object] { Client.Unshare(object); });
}

}  // namespace game
