#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "ui/tooltips/tooltip.h"

namespace platform {
class Slider;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;
class ToggleRelay;

/// Shows a module on the upgrade screen. The view is a component of the module's entity.
class UpgradeProgressView : public Behaviour, public IComponent, public IAttachHook {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> LevelText, NameText;
  Ref<GameObject> Root;
  Ref<Slider> ProgressBar;
  Ref<Text> ProgressText;
  Ref<GameObject> FirstStateObject, SecondStateObject;
  LocalizedKey ObtainCaptionKey{"upgradeCanObtain"}, UpgradeCaptionKey{"upgradeCanUpgrade"};
  Ref<Text> CaptionText;
  float DimAlpha = 0.3f;
  FIELDS(Behaviour, Icon, LevelText, NameText, Root, ProgressBar, ProgressText, FirstStateObject, SecondStateObject,
         ObtainCaptionKey, UpgradeCaptionKey, CaptionText, DimAlpha)
  std::uint8_t GroupCode = 0;       // the module's grade
  std::uint8_t SideCode = 0;        // the module's kind: 0 for hulls, 1 for weapons
  std::shared_ptr<IEntity> Entity;  // the owned module, or the module on the market

  static Ref<GameObject> Prefab();

  EntityId ItemId() const;  // the owned module's id on the market; 0 if the module is not owned
  Ref<ToggleRelay> Relay() const;
  bool IsFull() const { return isFull; }
  std::int32_t Level() const { return level; }  // starts at 1; -1 if the module is not owned
  std::int32_t Maximum() const { return maximum; }
  std::int32_t Progress() const { return progress; }
  bool IsHighlighted() const { return isHighlighted; }

  void SetIcon(std::string_view key);
  void SetItemName(std::string_view text);
  void SetRootActive(bool active) { Root->SetActive(active); }
  void Show() { SetRootActive(true); }
  void SetOwnedState(bool first);
  void SetLevel(std::int32_t value);
  void SetMaximum(std::int32_t value);
  void SetProgress(std::int32_t value);
  void SetHighlighted(bool on);
  void ShowCaption(bool show, std::string_view text);
  void ShowObtainCaption(bool full) { ShowCaption(isFull = full, ObtainCaptionKey.Text()); }
  void ShowUpgradeCaption(bool full) { ShowCaption(isFull = full, UpgradeCaptionKey.Text()); }

  void LeaveEntity();
  void OnAttach(IEntity& entity) override;
  void OnDestroy() override { LeaveEntity(); }

 private:
  bool isFull = false, isHighlighted = false;
  std::int32_t level = -1, maximum = 0, progress = 0;
};

/// Finds, destroys and sorts the views below an object.
struct ProgressViewSlots {
  static Ref<UpgradeProgressView> FindByItemId(const Component& root, EntityId id);
  static int DestroyAll(const Component& root);
  static int SortInSlot(const Component& slot);  // puts the views with `GroupCode` 0 first
  static int AttachAndSort(const Component& slot, const UpgradeProgressView& view);
};

/// Shows the tooltip of the module whose view is on the same object.
class UpgradeHoverTooltip : public TooltipSource {
 public:
  FIELDS(TooltipSource)
  bool Hovered = false;

  void OnHover();
  void ShowAtMouse(const Boxed& content);

  void OnPointerEnter(PointerEventData*) override { OnHover(); }
  void OnPointerExit(PointerEventData*) override;
  void OnDisable() override { OnPointerExit(nullptr); }
};

}  // namespace game
