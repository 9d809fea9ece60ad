#pragma once

#include "framework/entity.h"
#include "model/items/menu_tables.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

// Components for the reward of a rank.

using RewardNamesComponent = RankNamesComponent;
struct RewardCountsComponent : PlainComponent, SharedMarker {
  std::int64_t First = 0, Second = 0;
  std::int32_t Index = 0;  // index of the rank's name and icon
  FIELDS(PlainComponent, First, Second, Index)
};
struct RewardTextComponent : PlainComponent, SharedMarker {
  std::string Title, CountUnit;
  FIELDS(PlainComponent, Title, CountUnit)
};

class RewardLineView : public Behaviour, public IComponent {
 public:
  Ref<Text> TitleLabel, NameLabel;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> FirstCount, SecondCount;
  FIELDS(Behaviour, TitleLabel, NameLabel, Icon, FirstCount, SecondCount)
};

struct ListSourceComponent : PlainComponent, SharedMarker {
  std::vector<EntityId> Items;
  FIELDS(PlainComponent, Items)
};
struct IItemListView {
  virtual void SetItems(const std::vector<EntityId>& items) = 0;

 protected:
  ~IItemListView() = default;
};
class ListViewComponent : public Behaviour, public IComponent {
 public:
  Ref<IItemListView> View;
  FIELDS(Behaviour, View)
};

// On a popup: notifies the server when the popup closes.
class ItemPopupTag : public Behaviour, public IComponent {};

}  // namespace game
