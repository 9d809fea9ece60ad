#pragma once

#include "framework/injected.h"
#include "platform/ui/rect_transform.h"

namespace game {

class IInputService;

/// The positions of a part of the battle display, in the corner layout and in the centre layout.
struct HudPlaces {
  Vector2 Corners, Centre;
  RECORD(Corners, Centre)
};

/// The two arrangements of the battle display: 1 in the corners, 2 in the centre. The player's choice is saved.
class HudLayoutSwitch : public Behaviour {
 public:
  static constexpr int CornerLayout = 1, CentreLayout = 2;

  Ref<RectTransform> PartA, PartB, PartC, PartD;
  std::vector<Ref<GameObject>> CornerObjects, CentreObjects;  // shown in one layout only
  Ref<GameObject> CornerFrame, CentreFrame;                   // one of them is always visible
  Ref<GameObject> Blocker;                                    // while it is active, the key does nothing
  HudPlaces PlacesA{{325, 65}, {0, 40}}, PlacesB{{-230, 65}, {0, -2.5f}}, PlacesC{{0, -14}, {0, -4.6f}},
      PlacesD{{80, 270}, {40, 100}};
  std::string LayoutKey = "HudLayout";  // key of the saved preference
  FIELDS(Behaviour, PartA, PartB, PartC, PartD, CornerObjects, CentreObjects, CornerFrame, CentreFrame, Blocker,
         PlacesA, PlacesB, PlacesC, PlacesD, LayoutKey)
  bool Locked = false;  // always uses layout 1, without changing the saved choice

  void Apply(int layout, bool save);
  int SavedLayout() const;
  void Toggle();
  void Lock();
  void Unlock();
  /// Chooses the first layout of a new player. It depends on the vehicle's id.
  void ChooseInitialLayout(std::int64_t id) const;

  void Start() override;
  void Update() override;

  static inline Injected<IInputService> Input;
};

}  // namespace game
