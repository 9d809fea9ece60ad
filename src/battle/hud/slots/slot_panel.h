#pragma once

#include "battle/hud/slots/slot_indicator.h"
#include "framework/injected.h"
#include "framework/scene/entity_behaviour.h"

namespace game {

class IInputService;

struct HudSlotPlace {
  int Index = 0;
  Ref<Transform> Slot;  // its first child is visible while the slot is empty
  RECORD(Index, Slot)
};
struct SlotIndicatorShown {};  // message to the panel's own object
struct SlotOverlay : Behaviour {
  FIELDS(Behaviour)
};

/// Contains the places of the slots on the screen.
class HudSlotPanel : public Behaviour, public IComponent {
 public:
  std::vector<HudSlotPlace> Places;
  Ref<EntityBehaviour> IndicatorPrefab;
  Ref<GameObject> OverlayPrefab;
  FIELDS(Behaviour, Places, IndicatorPrefab, OverlayPrefab)
  std::vector<Ref<GameObject>> Spawned;

  Ref<EntityBehaviour> Show(int index);  // null if the panel has no such place
  Ref<EntityBehaviour> Spawn(const Ref<Transform>& slot);
  Ref<Transform> SlotFor(int index) const;
  static bool IndexMatches(const HudSlotPlace& place, int index) { return place.Index == index; }
  void SpawnOverlay(const Component& target) const { Instantiate(OverlayPrefab, target.GetTransform()); }
  static void RemoveOverlay(const Component& target) {
    for (const auto& overlay : target.GetComponentsInChildren<SlotOverlay>(true)) Destroy(overlay->GetGameObject());
  }
  void Clear();
  void Remove(const Ref<GameObject>& indicator);  // also marks its place as empty

  /// Returns the key that uses the slot of an indicator. Empty if there is none.
  static std::string KeyHint(const Component& indicator);

  static inline Injected<IInputService> Input;
};

}  // namespace game
