#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "menus/upgrades/stats/stat_tooltip.h"
#include "platform/ui/event_handlers.h"
#include "ui/text/localization.h"

namespace platform {
class CanvasGroup;
}  // namespace platform

namespace game {

class LevelCaptionView;
class SegmentedBar;
class SpriteByKeyImage;
class StatBarList;
class TutorialStepTrigger;
class UpgradeProgressView;

/// A column with the views of all modules of one slot index.
class UpgradeScreenSlot : public Behaviour {
 public:
  FIELDS(Behaviour)
};

/// Shows the modules for a hull or weapon, with the details of the selected module. Systems fill the screen.
class UpgradeScreen : public Behaviour, public IComponent, public IStatItemSource {
 public:
  static constexpr int TabsOfASide = 3;

  std::vector<Ref<GameObject>> Tabs;  // one for each slot of the vehicle, each with a ToggleRelay
  // `SideGroup0` contains the slots of the weapon, `SideGroup1` the slots of the hull.
  Ref<CanvasGroup> SideGroup0, SideGroup1;
  Ref<GameObject> ItemViewPrefab;
  Ref<Text> NameText, SecondText, ThirdText;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> TitleText, CaptionText, CurrentLevelLabel, NextLevelLabel, CurrentLevelText;
  LocalizedKey CaptionA{"upgradeSlotPassive"}, CaptionB{"upgradeSlotActive"}, LevelWord{"upgradeLevel"};
  LocalizedKey TextA{"upgradeHull"}, TextB{"upgradeWeapon"};
  Ref<StatBarList> StatBars;
  Ref<StatTooltip> StatPanel;
  Ref<TutorialStepTrigger> TutorialTrigger;  // optional
  Ref<LevelCaptionView> MountButton;
  Ref<GameObject> UnlockButton;
  FIELDS(Behaviour, Tabs, SideGroup0, SideGroup1, ItemViewPrefab, NameText, SecondText, ThirdText, Icon, TitleText,
         CaptionText, CurrentLevelLabel, NextLevelLabel, CurrentLevelText, CaptionA, CaptionB, LevelWord, TextA, TextB,
         StatBars, StatPanel, TutorialTrigger, MountButton, UnlockButton)
  std::vector<Ref<UpgradeScreenSlot>> Slots;
  std::shared_ptr<ItemModelAccessors> Item;
  std::function<void()> DeferredAction;  // called whenever the screen appears

  static Ref<UpgradeScreen> Build(GameObject& parent);  // the screen is hidden at first

  void SetItem(std::shared_ptr<ItemModelAccessors> model);
  void ApplySide();
  static void SetGroupVisible(CanvasGroup& group, bool visible);
  const Ref<GameObject>& SlotAt(std::uint8_t index) const { return At(Tabs, index); }

  Ref<UpgradeProgressView> AttachItemView(IEntity& module);  // `module` must be an entity of the market
  void ClearSlots();
  Ref<UpgradeProgressView> FindViewById(EntityId id) const;
  void SelectView(EntityId id, std::uint8_t group);  // id 0 selects the group's first view, unless one is selected

  void ShowDetails(bool isShown);            // visible while a module is selected
  void SetCurrentLevel(std::int32_t level);  // a negative level hides the label
  void SetNextLevel(std::int32_t level);
  void SetCaption(bool first);
  void SetIcon(std::string_view key);
  void ShowStats(float hullNow, float weaponNow, float hullNext, float weaponNext);
  void InvokeCallback();

  std::shared_ptr<ItemModelAccessors> StatItem() const override { return Item; }
  void Awake() override { CacheSlots(); }
  void OnEnable() override { InvokeCallback(); }

 private:
  void CacheSlots();
  void ArrangeColumns() const;
  std::string ShowLevel(Text& label, std::int32_t level) const;
};

/// Shows that the player can obtain or upgrade a module of one kind.
class TwoModeCaption : public Behaviour, public IComponent {
 public:
  static constexpr int Hidden = 0, CanObtain = 1, CanUpgrade = 2;

  Ref<platform::Text> Text;
  LocalizedKey FirstKey{"upgradeAnyObtain"}, SecondKey{"upgradeAnyUpgrade"};
  std::uint8_t Group = 0;  // kind of the modules: 0 for hulls, 1 for weapons
  FIELDS(Behaviour, Text, FirstKey, SecondKey, Group)
  int Mode = Hidden;

  void SetMode(int mode);
};

/// Shows how far the modules of one kind are upgraded. A click shows the resulting stats.
class KindUpgradeView : public Behaviour, public IComponent, public IPointerEnterHandler, public IPointerExitHandler {
 public:
  std::uint8_t Kind = 0;
  Ref<SegmentedBar> Bar;
  Ref<StatTooltip> Tooltip;
  FIELDS(Behaviour, Kind, Bar, Tooltip)

  // A click on this view closes the tooltip by itself. Without `HoldOpen`, the click would open the tooltip again.
  void OnPointerEnter(PointerEventData*) override { Tooltip->HoldOpen(); }
  void OnPointerExit(PointerEventData*) override { Tooltip->Release(); }
};

struct UpgradeScreenUtil {
  static Color ColorForObject(const IEntity& entity);  // an entity always gets the same colour
  static bool IsTemplateOf(IEntity& entity, const ClassInfo& templateType);
};

}  // namespace game
