#pragma once

#include "menus/items/item_model_provider.h"

namespace game {

/// Shows items one at a time.
class ItemCarouselScreen : public Behaviour {
 public:
  FIELDS(Behaviour)
  bool SelectionForHost = false;               // the selection was handed on: going back asks for nothing
  std::shared_ptr<ItemViewModel> CurrentView;  // the shown one

  /// What the screen will be filled with.
  void SetPendingAction(ItemList items, std::shared_ptr<ItemViewModel> selection) {
    PendingAction = [self = Ref<ItemCarouselScreen>(this), items = std::move(items), selection] {
      self->SelectionForHost = false;
      self->ShowItem(selection);
    };
  }
  std::function<void()> PendingAction;
  void ShowItem(const std::shared_ptr<ItemViewModel>& item) { CurrentView = item; }
};

}  // namespace game
