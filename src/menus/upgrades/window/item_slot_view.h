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

/// Shows a module as a card that the player can click and drag.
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
  std::shared_ptr<UpgradableItemViewModel> Model;  // also the content of the tooltip
  bool Available = true, Selected = false;

  static Ref<ItemSlotView> Prefab();  // has a `DragItem`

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

/// A drop slot for one module. During a drag, the slot can be drawn above the rest of the screen.
class WindowSlot : public Behaviour {
 public:
  static constexpr float LiftDepth = -0.054f;

  float ScaleFactor = 1;                            // scale of the module's card
  Ref<GameObject> EmptyPlaceholder, ContentHolder;  // both are optional
  FIELDS(Behaviour, ScaleFactor, EmptyPlaceholder, ContentHolder)
  Ref<DropSlot> Slot;

  static void InheritShaderChannels(Canvas& canvas);
  static void MakeTopCanvas(const Ref<GameObject>& object);  // draws the object above the screen

  bool HasContent() const { return static_cast<bool>(Slot->Item()); }
  Ref<ItemSlotView> Content() const;
  void Show();
  void Clear();

  void PlaceChild(const Ref<ItemSlotView>& view);
  void AttachView(const Ref<ItemSlotView>& view);
  void AttachItemSlot(const Ref<GameObject>& object);  // `object` must have an `ItemSlotView`

  // `StartIntro` lifts the slot above the screen, `ResetPlacement` lowers it again. Both are ignored during a tutorial
  // step that lifts the slot itself.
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
