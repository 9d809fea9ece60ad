#pragma once

#include "menus/stages/stage_components.h"
#include "menus/stages/status_badge_view.h"

namespace game {

class SpriteByKeyImage;

/// Its SlotIndex is the ring that it lies in.
using ScatterIcon = StatusBadgeView;

/// The entries of a progression as icons in rings, one ring for each stage. Their places are kept in the preferences.
class IconScatterPanel : public Behaviour {
 public:
  static constexpr std::string_view LayoutKey = "StageLayout", PositionKeyPrefix = "StageIcon";
  using Cells = std::vector<std::vector<Vector2>>;  // by ring, in fractions of its radius

  std::vector<Ref<GameObject>> Rings;  // the inner one first
  Ref<GameObject> IconPrefab;
  Ref<SpriteByKeyImage> Background;
  FIELDS(Behaviour, Rings, IconPrefab, Background)
  std::vector<Ref<ScatterIcon>> Icons;
  Ref<ScatterIcon> Selected;
  std::function<void(const Ref<ScatterIcon>&)> SelectionChanged;  // with none too

  static Ref<IconScatterPanel> Build(GameObject& object, int stages);

  void Setup(const StageLayout& layout, const IEntity& progression);
  void Relayout(std::int32_t layoutNumber);
  void ShowStage(int stage);
  void SetAllBadges(int mode);  // entries can be chosen in the mode of missing ones
  void OnToggleChanged(const Ref<ScatterIcon>& icon, bool isOn);
  void Update() override;  // the rings become smaller in a small window

  static std::string PositionKey(int icon) { return std::string(PositionKeyPrefix) + FormatNumber(icon); }
  static std::optional<Vector2> TryLoadPosition(int icon);
  static int RingOf(const Vector2& point, int step, const std::vector<int>& radii);  // -1: on a border, or outside
  Cells ComputeFreeCells() const;

 private:
  void BuildIcons(const StageLayout& layout, std::int32_t layoutNumber);
  void FillBadges(const StageLayout& layout, const CollectedComponent& collected, int stage);
  void SetSelected(const Ref<ScatterIcon>& icon);
  int RingRadius(int ring) const;
};

}  // namespace game
