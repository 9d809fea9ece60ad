#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

class ItemModelAccessors;
class ItemViewModel;
class RevealPairTween;
class SpriteByKeyImage;

class ItemContentRowView : public Behaviour {
 public:
  Ref<Text> Title, Count;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, Title, Count, Icon)
};

/// Lists the items that belong to a hull or weapon, and shows the progress to its next level.
class ItemContentsView : public Behaviour, public IComponent {
 public:
  Ref<RevealPairTween> Progress;
  Ref<Text> ProgressText;
  Ref<GameObject> RowTemplate;  // has an ItemContentRowView
  Ref<Transform> RowParent;
  LocalizedKey NoCountText{"items.contents.single"}, CountText{"items.contents.count"},
      MaxLevelText{"items.contents.top_level"};
  FIELDS(Behaviour, Progress, ProgressText, RowTemplate, RowParent, NoCountText, CountText, MaxLevelText)
  std::vector<Ref<GameObject>> Rows;

  static Ref<ItemContentsView> Build(GameObject& object);  // the object's entity exists while the object is active
};

/// On the same entity as the `ItemContentsView`: the hull or weapon that the view shows.
struct ItemContentsData : PlainComponent {
  std::shared_ptr<ItemModelAccessors> Item;
};

/// Asks for the items that can belong to a hull or weapon, but are not in its list `Children`.
struct ContainedItemsRequestEvent : EcsEvent {
  std::vector<std::shared_ptr<ItemViewModel>> Items;
};

}  // namespace game
