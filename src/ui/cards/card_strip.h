#pragma once

#include "platform/ui/gui.h"
#include "ui/lists/list_row.h"

namespace platform {
class Graphic;
class HorizontalOrVerticalLayoutGroup;
class LayoutElement;
}  // namespace platform

namespace game {

class EntityBehaviour;

/// Shows a card for each of its entities, in three columns. The player can scroll sideways if the cards do not fit.
///
/// Functions that take an entity throw EntityNotHeldError if the entity has no card.
class ReorderableCardStrip : public Behaviour,
                             public IComponent,
                             public Receives<RowSelected>,
                             public GuiListener,
                             public IScrollHandler,
                             public IBeginDragHandler,
                             public IDragHandler,
                             public IEndDragHandler {
 public:
  static constexpr int HolderCount = 3;

  Ref<HorizontalOrVerticalLayoutGroup> Bar;  // layout of the arrows and the viewport
  Ref<LayoutElement> LeftArrowHolder, RightArrowHolder;
  Ref<RectTransform> Content;  // has a CanvasGroup and a layout group
  Ref<RectTransform> Viewport;
  Ref<VirtualListRow> CardPrefab;  // its LayoutElement has the minimum width, and the maximum as flexible width
  Ref<EntityBehaviour> CardViewPrefab;
  Ref<RectTransform> ArrowPrefab;  // points to the right
  float SecondsPerCard = 0.3f;
  bool KeyboardEnabled = true;
  FIELDS(Behaviour, Bar, LeftArrowHolder, RightArrowHolder, Content, Viewport, CardPrefab, CardViewPrefab, ArrowPrefab,
         SecondsPerCard, KeyboardEnabled)

  // Read-only for other classes.
  Ref<VirtualListRow> SelectedCard;
  Ref<RectTransform> LeftArrow, RightArrow;
  int CardWidth = 0, TargetIndex = 0;
  float Offset = 0;  // horizontal position of the content; 0 or less
  bool Animating = false, AllFit = false, Dragging = false;

  /// Makes the object a strip. Set the size of the object first.
  static Ref<ReorderableCardStrip> Build(GameObject& object, const Ref<EntityBehaviour>& cardView);

  void AddCard(IEntity& entity);
  void RemoveCard(IEntity& entity);
  void Clear(bool immediate);

  bool ContainsCard(IEntity& entity) const { return cards.ContainsKey(entity.Share()); }
  bool IsSelected(IEntity& entity) const { return SelectedCard && SelectedCard->Data == Boxed(entity.Share()); }
  int CardCount() const { return cards.Count(); }
  int VisibleCardCount() const { return std::min(CardCount(), HolderCount); }
  Ref<GameObject> CardObject(IEntity& entity) const;
  std::vector<std::shared_ptr<IEntity>> Entities() const;
  Ref<Transform> NextHolder() const;  // column of the next card; null before the first card
  int CardSiblingIndex(IEntity& entity) const;
  void SetCardSiblingIndex(IEntity& entity, int index);

  void FocusCard(IEntity& entity);     // selects the card
  void ScrollToCard(IEntity& entity);  // without animation
  void ScrollToCardOf(const Component& component);
  void SetTargetToCard(IEntity& entity) { TargetIndex = CardSiblingIndex(entity); }
  void PreviousPage();
  void NextPage();
  void Refresh() { Layout(); }
  void RefreshAndSnap();

  void On(const RowSelected& message) override;
  void OnScroll(PointerEventData* data) override;
  void OnBeginDrag(PointerEventData* data) override;
  void OnDrag(PointerEventData* data) override;
  void OnEndDrag(PointerEventData* data) override;
  void OnGUI() override;
  void OnDisable() override { Dragging = false; }  // an inactive object gets no OnEndDrag
  void Awake() override;
  void Update() override;

 private:
  Ref<VirtualListRow> CardOf(IEntity& entity) const;
  void EnsureHolders();
  static void DestroyCard(const Ref<VirtualListRow>& card, bool immediate);
  void SelectCard(const Ref<VirtualListRow>& card);
  void StepSelection(int direction);

  int CardWidthFor() const;
  void Layout();
  void EnablePaging();
  void DisablePaging();
  void CreateArrows();
  Ref<RectTransform> CreateArrow(const Ref<LayoutElement>& holder, float direction,
                                 void (ReorderableCardStrip::*action)());
  void DestroyArrows();
  void UpdateArrows();

  float Pitch() const { return CardWidth + spacing; }
  float WidthOf(int count, float each) const;  // width of adjacent cards with their gaps, rounded down
  float MinOffset() const;
  int IndexAtOffset(float offset) const;
  int MaxIndex() const { return IndexAtOffset(MinOffset()); }
  int ClampIndex(int index) const { return index < 0 ? 0 : std::min(index, MaxIndex()); }
  float OffsetForIndex(int index) const { return -Pitch() * index; }
  void ApplyOffset();
  void GoToIndex();
  void SnapToCard();
  void SetAnimating(bool value);

  KeyedItemList cards;
  std::vector<Ref<Transform>> holders;
  Ref<Graphic> footerGraphic;
  bool arrowsStale = false;
  float defaultSpacing = 0, spacing = 0, dragDistance = 0;
  int viewportWidth = 0;
};

}  // namespace game
