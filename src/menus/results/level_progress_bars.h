#pragma once

#include "framework/component.h"
#include "framework/injected.h"
#include "model/user/level_progress.h"

namespace platform {
class Animator;
class Text;
}  // namespace platform

namespace game {

class DualFillBar;
class IEntity;
class ItemModelProvider;
struct LocalizedKey;

/// Animates the progress from the points before a gain to the current points. The bar fills once for each new level.
class LevelProgressBarView : public Behaviour {
 public:
  static constexpr std::string_view LevelUpTrigger = "LevelUp";
  using Thresholds = std::span<const std::int32_t>;

  Ref<DualFillBar> Bar;
  Ref<Text> GainText, NameText;
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Bar, GainText, NameText, Animator)

  static Ref<LevelProgressBarView> Build(GameObject& parent, std::string_view name);
  void Show(float gain, Thresholds thresholds, const LevelProgress& now, const LocalizedKey& caption);
  void Finish();     // starts the animation; call this when the bar has appeared
  void StepLevel();  // called at the end of each level-up clip

 private:
  LevelProgress current, before;
  std::int32_t shownLevel = 0;
};

struct LevelProgressSource {
  using Thresholds = LevelProgressBarView::Thresholds;
  static inline Injected<ItemModelProvider> Items;

  static void ShowUserProgress(LevelProgressBarView& bar, IEntity& user, float gain, Thresholds thresholds,
                               const LocalizedKey& caption);
  static void ShowItemProgress(LevelProgressBarView& bar, const IEntity& ownedItem, float gain, std::int32_t level,
                               Thresholds thresholds, const LocalizedKey& caption);
};

/// Shows the progress bars of the user, the hull and the weapon.
class LevelProgressPanel : public Behaviour, public IComponent {
 public:
  using Thresholds = LevelProgressBarView::Thresholds;

  Ref<LevelProgressBarView> UserBar, ItemBarA, ItemBarB;
  std::vector<Ref<GameObject>> Decorations;
  FIELDS(Behaviour, UserBar, ItemBarA, ItemBarB, Decorations)

  // Adds an entity to `object`; the panel shows the last result.
  static Ref<LevelProgressPanel> Build(GameObject& object);

  void ShowUser(IEntity& user, float gain, Thresholds thresholds, const LocalizedKey& caption) {
    LevelProgressSource::ShowUserProgress(*UserBar, user, gain, thresholds, caption);
  }
  void ShowItemA(const IEntity& item, float gain, std::int32_t level, Thresholds thresholds,
                 const LocalizedKey& caption) {
    LevelProgressSource::ShowItemProgress(*ItemBarA, item, gain, level, thresholds, caption);
  }
  void ShowItemB(const IEntity& item, float gain, std::int32_t level, Thresholds thresholds,
                 const LocalizedKey& caption) {
    LevelProgressSource::ShowItemProgress(*ItemBarB, item, gain, level, thresholds, caption);
  }
  void FinishAll();
  void HideAll();
};

}  // namespace game
