#pragma once

#include "menus/items/container_models.h"
#include "menus/items/item_text_format.h"
#include "ui/lists/list_row.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class OptionListModel;
class SpriteByKeyImage;

/// Sorts by grade, then by kind. Null comes last.
struct ContentOrder {
  static int Compare(const ItemViewModel* a, const ItemViewModel* b);
};

/// Lists the items that a container can give.
class ContainerContentsList : public Behaviour {
 public:
  Ref<OptionListModel> Options;
  Ref<GameObject> HintObject;  // says that a paint is shown on the player's vehicle
  Ref<Text> CaptionText;
  FIELDS(Behaviour, Options, HintObject, CaptionText)
  std::shared_ptr<ContainerItemViewModel> Container;

  void Show(std::shared_ptr<ContainerItemViewModel> container, bool selectFirst);
  void RefreshHint();
  void HideHint() { HintObject->SetActive(false); }
};
Ref<ContainerContentsList> BuildContainerContentsList(GameObject& object);

/// Shows an item in a ContainerContentsList.
class ContentItemCard : public Behaviour, public IListRowContent {
 public:
  Ref<Text> NameText;
  Ref<GameObject> OwnedMark;
  Ref<SpriteByKeyImage> Icon;
  GradeSuffixKeys Grades;
  FIELDS(Behaviour, NameText, OwnedMark, Icon, Grades)
  std::shared_ptr<ItemViewModel> Item;

  void SetItem(const Boxed& item);
  void RefreshOwned();
  void OnClick();

  void SetData(const Boxed& data) override { SetItem(data); }
  void OnSelected() override { OnClick(); }

 private:
  void ShowName();
};

/// Shows the picture and the name of an item.
class ItemNameRow : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> NameText;
  Ref<GameObject> ShownObject;
  FIELDS(Behaviour, Icon, NameText, ShownObject)
  static inline Injected<ItemModelProvider> Registry;

  static Ref<ItemNameRow> Build(GameObject& object);
  void ShowById(EntityId marketItem);
};

}  // namespace game
