#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"
#include "platform/core/color.h"

namespace platform {
class CanvasGroup;
class Graphic;
class RectTransform;
class Text;
}  // namespace platform

namespace game {

/// On a part of a pooled row: gives the part its place in the row.
class PooledSubView : public Behaviour {
 public:
  int Place = 0;  // sibling index
  FIELDS(Behaviour, Place)
};

/// Represents a row of a pooled list. The parts of the row are created from prefabs.
class PooledItemView : public Behaviour, public IComponent {
 public:
  Ref<Transform> Container;
  Ref<Text> IndexText;
  Ref<Graphic> TintGraphic;
  FIELDS(Behaviour, Container, IndexText, TintGraphic)
  /// Slot in the list; 0 places the row after all rows with a slot.
  int Index = 0;
  OrderedMap<Ref<GameObject>, Ref<GameObject>> SubViews;  // parts of the row, by their prefabs

  void Init(const std::vector<Ref<GameObject>>& prefabs);
  void AddSubView(const Ref<GameObject>& prefab);     // the part shows the entity of the row
  void RemoveSubView(const Ref<GameObject>& prefab);  // throws KeyNotFoundError
  void SortSubViews();

  void SetIndex(int index);
  void HideIndexText();
  void SetColour(const Color& colour);
  void Dim();
  void Undim();
  void MarkParentDirty();

 private:
  Ref<GameObject> MakeSubView(const Ref<GameObject>& prefab);

  Ref<CanvasGroup> canvasGroup;
};

/// Places rows of equal height below a header. After `Prewarm`, released rows are kept and reused.
class PooledChildList : public Behaviour, public IComponent {
 public:
  /// Flag of the optional animator; rows are not placed until the flag is set.
  static constexpr std::string_view LayoutFlag = "Visible";

  Ref<Transform> KeepChild;
  Ref<PooledItemView> ItemPrefab;
  float RowHeight = 66, Spacing = 5;
  FIELDS(Behaviour, KeepChild, ItemPrefab, RowHeight, Spacing)

  static void SetHeight(const Component& component, float height);

  void Prewarm(int count, const std::vector<Ref<GameObject>>& prefabs);
  Ref<PooledItemView> Acquire();
  void Release(const Ref<PooledItemView>& view);
  void ReleaseAll();
  void ClearPool();
  void MarkDirty() { relayoutPending = rebuildPending = true; }
  void MarkRebuild() { rebuildPending = true; }

  void Update() override;
  void OnDestroy() override { ClearPool(); }

 private:
  void Relayout();

  std::vector<Ref<PooledItemView>> pool;
  std::vector<Ref<GameObject>> initPrefabs;
  bool pooling = false, relayoutPending = false, rebuildPending = false;
};

/// On the same object as a list: the parts of the list's rows, and the rows in use.
class PooledListBinding : public Behaviour, public IComponent {
 public:
  std::vector<Ref<GameObject>> SubViewPrefabs;
  Color Colour = Color::White;
  FIELDS(Behaviour, SubViewPrefabs, Colour)
  std::vector<Ref<PooledItemView>> Acquired;

  void SetUp(PooledItemView& view) const;
};

/// On the same object as a list: prefabs of the parts that every row has.
class PrefabList : public Behaviour, public IComponent {
 public:
  std::vector<Ref<GameObject>> Prefabs;
  FIELDS(Behaviour, Prefabs)
};

}  // namespace game
