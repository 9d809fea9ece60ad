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

// Sent by a row to the objects above it.
struct RowSelected {
  Ref<VirtualListRow> Row;
};
struct RowDoubleClicked {
  Ref<VirtualListRow> Row;
};
struct RowActivated {  // the player has pressed a mouse button on the row
  Ref<VirtualListRow> Row;
};

/// Implemented by the content of a row, to show the row's data. An entity is boxed as `std::shared_ptr<IEntity>`.
struct IListRowContent {
  virtual void SetData(const Boxed& data) = 0;
  virtual void OnSelected() = 0;

 protected:
  ~IListRowContent() = default;
};

/// Represents a row or card. The content is a separate object in its container.
class VirtualListRow : public Behaviour,
                       public IPointerEnterHandler,
                       public IPointerExitHandler,
                       public IPointerDownHandler,
                       public IPointerClickHandler {
 public:
  static const int SelectedHash, HighlightedHash;  // flags of the row's animator

  bool NotifyActivation = false;
  Ref<Transform> Container;
  FIELDS(Behaviour, NotifyActivation, Container)
  Ref<IListRowContent> Content;
  Boxed Data;

  static Ref<VirtualListRow> Prefab();  // a row that a click selects

  void SetContent(const Ref<Transform>& content);
  Ref<RectTransform> ContentChild() const;  // null unless the container has exactly one child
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

/// Base class for the content of rows that show an entity.
class ListEntityContent : public Behaviour, public IListRowContent {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;

  void SetData(const Boxed& data) override;  // throws InvalidCastError if the data is not an entity
  void OnSelected() override;
  std::string_view Label() const { return "entity"; }

 protected:
  virtual void OnEntityChanged(const std::shared_ptr<IEntity>& entity) {}
};

/// Holds rows in order. Finds a row by its data.
class KeyedItemList {
 public:
  void Add(const Ref<VirtualListRow>& card);  // throws DuplicateKeyError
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
