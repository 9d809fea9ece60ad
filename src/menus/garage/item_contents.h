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

/// What belongs to a hull or weapon, and how far that is from its next level.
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

  static Ref<ItemContentsView> Build(GameObject& object);  // with an entity that lives while it is shown
};

/// Beside the view.
struct ItemContentsData : PlainComponent {
  std::shared_ptr<ItemModelAccessors> Item;
};

/// Asks for the items that belong to others without being their children.
struct ContainedItemsRequestEvent : EcsEvent {
  std::vector<std::shared_ptr<ItemViewModel>> Items;
};

}  // namespace game
