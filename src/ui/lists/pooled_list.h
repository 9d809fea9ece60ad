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

/// On the root of a part of a pooled view.
class PooledSubView : public Behaviour {
 public:
  int Place = 0;  // among its siblings
  FIELDS(Behaviour, Place)
};

/// A row of a pooled list, put together from prefabs.
class PooledItemView : public Behaviour, public IComponent {
 public:
  Ref<Transform> Container;
  Ref<Text> IndexText;
  Ref<Graphic> TintGraphic;
  FIELDS(Behaviour, Container, IndexText, TintGraphic)
  int Index = 0;                                          // its slot; 0: after all that have one
  OrderedMap<Ref<GameObject>, Ref<GameObject>> SubViews;  // by their prefabs

  void Init(const std::vector<Ref<GameObject>>& prefabs);
  void AddSubView(const Ref<GameObject>& prefab);     // it shows the view's entity
  void RemoveSubView(const Ref<GameObject>& prefab);  // KeyNotFoundError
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

/// Rows at a fixed pitch below a header. They are used again once the list was prewarmed, and placed once in a frame.
class PooledChildList : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view LayoutFlag = "Visible";  // of its animator, if it has one: rows wait for it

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

/// Beside a list: what its rows are made of, and those that were taken for it.
class PooledListBinding : public Behaviour, public IComponent {
 public:
  std::vector<Ref<GameObject>> SubViewPrefabs;
  Color Colour = Color::White;
  FIELDS(Behaviour, SubViewPrefabs, Colour)
  std::vector<Ref<PooledItemView>> Acquired;

  void SetUp(PooledItemView& view) const;
};

/// Beside a list: the parts that all of its rows have.
class PrefabList : public Behaviour, public IComponent {
 public:
  std::vector<Ref<GameObject>> Prefabs;
  FIELDS(Behaviour, Prefabs)
};

}  // namespace game
