#pragma once

#include "framework/entity.h"
#include "platform/core/behaviour.h"
#include "platform/core/boxed.h"
#include "platform/ui/event_handlers.h"

namespace platform {
class Animator;
class RectTransform;
}  // namespace platform

namespace game {

class VirtualListRow;

// What a row tells the objects above it.
struct RowSelected {
  Ref<VirtualListRow> Row;
};
struct RowDoubleClicked {
  Ref<VirtualListRow> Row;
};
struct RowActivated {  // pressed
  Ref<VirtualListRow> Row;
};

/// Shows the data of a row. An entity is boxed as `std::shared_ptr<IEntity>`.
struct IListRowContent {
  virtual void SetData(const Boxed& data) = 0;
  virtual void OnSelected() = 0;

 protected:
  ~IListRowContent() = default;
};

/// The frame of a row or card, around its content.
class VirtualListRow : public Behaviour,
                       public IPointerEnterHandler,
                       public IPointerExitHandler,
                       public IPointerDownHandler,
                       public IPointerClickHandler {
 public:
  static const int SelectedHash, HighlightedHash;  // flags of its animator

  bool NotifyActivation = false;
  Ref<Transform> Container;
  FIELDS(Behaviour, NotifyActivation, Container)
  Ref<IListRowContent> Content;
  Boxed Data;

  static Ref<VirtualListRow> Prefab();  // selects itself when it is clicked

  void SetContent(const Ref<Transform>& content);
  Ref<RectTransform> ContentChild() const;  // none unless the container has exactly one
  void SetData(const Boxed& data);

  void Select() { SetAnimatorBool(SelectedHash, true); }
  void Deselect() { SetAnimatorBool(SelectedHash, false); }
  void SelectAndNotify(bool notify);
  void SetAnimatorBool(int hash, bool value);

  void OnPointerEnter(PointerEventData*) override { SetAnimatorBool(HighlightedHash, true); }
  void OnPointerExit(PointerEventData*) override { SetAnimatorBool(HighlightedHash, false); }
  void OnPointerDown(PointerEventData* data) override;
  void OnPointerClick(PointerEventData* data) override;

 private:
  Ref<Animator> animator;
};

/// The content of a row that stands for an entity.
class ListEntityContent : public Behaviour, public IListRowContent {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;

  void SetData(const Boxed& data) override;  // InvalidCastError
  void OnSelected() override;
  std::string_view Label() const { return "entity"; }

 protected:
  virtual void OnEntityChanged(const std::shared_ptr<IEntity>& entity) {}
};

/// Rows in their order, each found by its data.
class KeyedItemList {
 public:
  void Add(const Ref<VirtualListRow>& card);  // DuplicateKeyError
  void Clear() { items.clear(), byKey.clear(); }
  bool ContainsKey(const Boxed& key) const { return byKey.Contains(key); }
  Ref<VirtualListRow> Get(const Boxed& key) const { return byKey.At(key); }
  void RemoveKey(const Boxed& key);
  template <class Compare>
  void Sort(const Compare& compare) {
    SafeSort(items, compare);
  }

  int Count() const { return static_cast<int>(items.size()); }
  auto begin() const { return items.begin(); }
  auto end() const { return items.end(); }

 private:
  std::vector<Ref<VirtualListRow>> items;
  OrderedMap<Boxed, Ref<VirtualListRow>> byKey;
};

}  // namespace game
