#pragma once

#include "menus/stages/stage_components.h"
#include "menus/stages/status_badge_view.h"

namespace game {

class SpriteByKeyImage;

/// An icon on the map. Its `SlotIndex` is the number of the icon's ring.
using ScatterIcon = StatusBadgeView;

/// Shows the entries of a progression as icons in rings, one ring for each stage. The icons' places are saved in the
/// preferences.
class IconScatterPanel : public Behaviour {
 public:
  static constexpr std::string_view LayoutKey = "StageLayout", PositionKeyPrefix = "StageIcon";
  using Cells = std::vector<std::vector<Vector2>>;  // places in each ring, in fractions of the ring's radius

  std::vector<Ref<GameObject>> Rings;  // the innermost ring first
  Ref<GameObject> IconPrefab;
  Ref<SpriteByKeyImage> Background;
  FIELDS(Behaviour, Rings, IconPrefab, Background)
  std::vector<Ref<ScatterIcon>> Icons;
  Ref<ScatterIcon> Selected;
  std::function<void(const Ref<ScatterIcon>&)> SelectionChanged;  // gets null if no icon is selected

  static Ref<IconScatterPanel> Build(GameObject& object, int stages);

  void Setup(const StageLayout& layout, const IEntity& progression);
  void Relayout(std::int32_t layoutNumber);
  void ShowStage(int stage);
  void SetAllBadges(int mode);  // icons can only be selected in the mode `Missing`
  void OnToggleChanged(const Ref<ScatterIcon>& icon, bool isOn);
  void Update() override;  // scales the rings down in a small window

  static std::string PositionKey(int icon) { return std::string(PositionKeyPrefix) + FormatNumber(icon); }
  static std::optional<Vector2> TryLoadPosition(int icon);
  static int RingOf(const Vector2& point, int step, const std::vector<int>& radii);  // -1 on a border or outside
  Cells ComputeFreeCells() const;

 private:
  void BuildIcons(const StageLayout& layout, std::int32_t layoutNumber);
  void FillBadges(const StageLayout& layout, const CollectedComponent& collected, int stage);
  void SetSelected(const Ref<ScatterIcon>& icon);
  int RingRadius(int ring) const;
};

}  // namespace game
