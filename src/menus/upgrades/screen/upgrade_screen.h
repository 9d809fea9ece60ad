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

/// Holds the views of the modules of one slot index.
class UpgradeScreenSlot : public Behaviour {
 public:
  FIELDS(Behaviour)
};

/// The modules of one hull or weapon, with the details of the chosen one. Its systems decide what it shows.
class UpgradeScreen : public Behaviour, public IComponent, public IStatItemSource {
 public:
  static constexpr int TabsOfASide = 3;

  std::vector<Ref<GameObject>> Tabs;        // one for each slot of the vehicle, each with a ToggleRelay
  Ref<CanvasGroup> SideGroup0, SideGroup1;  // for a weapon, for a hull
  Ref<GameObject> ItemViewPrefab;
  Ref<Text> NameText, SecondText, ThirdText;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> TitleText, CaptionText, CurrentLevelLabel, NextLevelLabel, CurrentLevelText;
  LocalizedKey CaptionA{"upgradeSlotPassive"}, CaptionB{"upgradeSlotActive"}, LevelWord{"upgradeLevel"};
  LocalizedKey TextA{"upgradeHull"}, TextB{"upgradeWeapon"};
  Ref<StatBarList> StatBars;
  Ref<StatTooltip> StatPanel;
  Ref<TutorialStepTrigger> TutorialTrigger;  // may be none
  Ref<LevelCaptionView> MountButton;
  Ref<GameObject> UnlockButton;
  FIELDS(Behaviour, Tabs, SideGroup0, SideGroup1, ItemViewPrefab, NameText, SecondText, ThirdText, Icon, TitleText,
         CaptionText, CurrentLevelLabel, NextLevelLabel, CurrentLevelText, CaptionA, CaptionB, LevelWord, TextA, TextB,
         StatBars, StatPanel, TutorialTrigger, MountButton, UnlockButton)
  std::vector<Ref<UpgradeScreenSlot>> Slots;
  std::shared_ptr<ItemModelAccessors> Item;
  std::function<void()> DeferredAction;  // runs whenever the screen has appeared

  static Ref<UpgradeScreen> Build(GameObject& parent);  // a hidden one, with an entity that lives while it is shown

  void SetItem(std::shared_ptr<ItemModelAccessors> model);
  void ApplySide();
  static void SetGroupVisible(CanvasGroup& group, bool visible);
  const Ref<GameObject>& SlotAt(std::uint8_t index) const { return At(Tabs, index); }

  Ref<UpgradeProgressView> AttachItemView(IEntity& module);  // of the market
  void ClearSlots();
  Ref<UpgradeProgressView> FindViewById(EntityId id) const;
  void SelectView(EntityId id, std::uint8_t group);  // id 0: the first of the group, unless one is chosen

  void ShowDetails(bool isShown);            // while a module is chosen
  void SetCurrentLevel(std::int32_t level);  // below 0 hides it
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

/// Tells that a module of one kind can be obtained or upgraded.
class TwoModeCaption : public Behaviour, public IComponent {
 public:
  static constexpr int Hidden = 0, CanObtain = 1, CanUpgrade = 2;

  Ref<platform::Text> Text;
  LocalizedKey FirstKey{"upgradeAnyObtain"}, SecondKey{"upgradeAnyUpgrade"};
  std::uint8_t Group = 0;  // the kind
  FIELDS(Behaviour, Text, FirstKey, SecondKey, Group)
  int Mode = Hidden;

  void SetMode(int mode);
};

/// How far the modules of one kind are upgraded. A click on its object shows the stats that come of it.
class KindUpgradeView : public Behaviour, public IComponent, public IPointerEnterHandler, public IPointerExitHandler {
 public:
  std::uint8_t Kind = 0;
  Ref<SegmentedBar> Bar;
  Ref<StatTooltip> Tooltip;
  FIELDS(Behaviour, Kind, Bar, Tooltip)

  void OnPointerEnter(PointerEventData*) override { Tooltip->HoldOpen(); }  // or the press would close it first
  void OnPointerExit(PointerEventData*) override { Tooltip->Release(); }
};

struct UpgradeScreenUtil {
  static Color ColorForObject(const IEntity& entity);  // always the same one
  static bool IsTemplateOf(IEntity& entity, const ClassInfo& templateType);
};

}  // namespace game
