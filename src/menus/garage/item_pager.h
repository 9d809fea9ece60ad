#pragma once

#include "framework/entity.h"
#include "platform/ui/event_handlers.h"
#include "ui/text/localization.h"

namespace platform {
class Animator;
class Button;
class RectTransform;
class Text;
}  // namespace platform

namespace game {

class AmountLabel;

/// On an entry of a pager: the item that is selected when the player turns to the entry.
class PagerEntryLink : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Target;  // optional
};

/// Shows one of its entries at a time.
class ItemPager : public Behaviour, public IComponent, public IDragHandler, public IEndDragHandler {
 public:
  static constexpr std::string_view PriceFlag = "Price", LockedFlag = "Locked";
  static constexpr std::string_view NextInput = "NextPage", PreviousInput = "PreviousPage";

  Ref<GameObject> EntryPrefab;
  Ref<RectTransform> Content;
  Ref<Button> PreviousButton, NextButton;
  float GlideSpeed = 100;  // pixels/s
  Ref<AmountLabel> PriceLabel;
  Ref<platform::Animator> Animator;
  LocalizedKey LevelTemplate{"items.slots.level"};
  Ref<Text> LevelText;
  FIELDS(Behaviour, EntryPrefab, Content, PreviousButton, NextButton, GlideSpeed, PriceLabel, Animator, LevelTemplate,
         LevelText)
  int Index = 0;
  float TargetX = 0;
  bool SnapPending = false;

  int EntryCount() const;
  float EntryX(int index) const;  // 0 if there are no entries
  float CurrentOffset() const;
  int ClampedIndex(int delta) const { return std::max(0, std::min(Index + delta, EntryCount() - 1)); }

  Ref<RectTransform> Add();
  void RemoveAt(int index);  // selects a neighbour if the removed entry was selected
  void Clear();
  void Previous() { MoveBy(-1, false); }
  void Next() { MoveBy(+1, false); }
  void MoveBy(int delta, bool instant) { SetIndex(ClampedIndex(delta), instant, true); }
  void SetIndex(int index, bool instant, bool notify);
  void Select(int index);
  void OnSwipe(float deltaX);
  void SetPriceShown(bool isShown);
  void SetLockedShown(bool isShown);

  void Awake() override;
  void Update() override;
  void OnDrag(PointerEventData*) override {}
  void OnEndDrag(PointerEventData* data) override;

 private:
  void MoveContentBy(float distance);
  void Glide();
  void FollowKeys();
  void ShowArrows();
};

}  // namespace game
