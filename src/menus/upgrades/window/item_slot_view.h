#pragma once

#include "ui/input/drag_and_drop.h"

namespace platform {
class Animator;
class Canvas;
}  // namespace platform

namespace game {

class TooltipSource;
class UpgradableItemViewModel;
class UpgradeItemView;

/// A module as it stands in a slot.
class ItemSlotView : public Behaviour,
                     public IPointerClickHandler,
                     public IPointerDownHandler,
                     public IPointerEnterHandler,
                     public IPointerExitHandler {
 public:
  static constexpr std::string_view StateParameter = "State";
  enum class State { Normal = 0, Pressed = 1, Hovered = 2, Upgradeable = 3 };

  Ref<GameObject> ViewPrefab;
  Ref<Transform> ViewHolder;
  Ref<TooltipSource> Tooltip;
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, ViewPrefab, ViewHolder, Tooltip, Animator)
  Ref<UpgradeItemView> View;
  EngineEvent<Ref<ItemSlotView>> Clicked, DoubleClicked;
  std::shared_ptr<UpgradableItemViewModel> Model;  // which its tooltip gets as it is
  bool Available = true, Selected = false;

  static Ref<ItemSlotView> Prefab();  // with a DragItem

  void Bind(std::shared_ptr<UpgradableItemViewModel> model);
  void SetAvailable(bool value);
  void SetSelected();
  void ClearSelected();
  void SetScale(float scale);

  void Refresh();
  void ShowNormal() { Show(State::Normal); }
  void ShowPressed() { Show(State::Pressed); }
  void ShowHover() { Show(State::Hovered); }
  void ShowUpgradeable() { Show(State::Upgradeable); }

  void OnPointerClick(PointerEventData* data) override;
  void OnPointerDown(PointerEventData* data) override;
  void OnPointerEnter(PointerEventData* data) override;
  void OnPointerExit(PointerEventData* data) override;
  void Awake() override { CreateView(); }
  void OnEnable() override { RefreshIfBound(); }

 private:
  void CreateView();
  void RefreshIfBound();
  void Show(State state);
};

/// A drop slot for one module. It can lift itself above its screen while something is dragged.
class WindowSlot : public Behaviour {
 public:
  static constexpr float LiftDepth = -0.054f;

  float ScaleFactor = 1;                            // of the module's view
  Ref<GameObject> EmptyPlaceholder, ContentHolder;  // each may be none
  FIELDS(Behaviour, ScaleFactor, EmptyPlaceholder, ContentHolder)
  Ref<DropSlot> Slot;

  static void InheritShaderChannels(Canvas& canvas);
  static void MakeTopCanvas(const Ref<GameObject>& object);  // it is drawn above the screen, and takes no input

  bool HasContent() const { return static_cast<bool>(Slot->Item()); }
  Ref<ItemSlotView> Content() const;
  void Show();
  void Clear();

  void PlaceChild(const Ref<ItemSlotView>& view);
  void AttachView(const Ref<ItemSlotView>& view);
  void AttachItemSlot(const Ref<GameObject>& object);  // which is its child already

  // A running tutorial step lifts its own targets.
  void StartIntro();
  void ResetPlacement();
  Routine LiftRoutine();

  void Awake() override { Init(); }

 protected:
  void Init();

 private:
  void HideLooks();
};

}  // namespace game
