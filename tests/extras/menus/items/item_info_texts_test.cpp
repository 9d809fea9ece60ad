#include "extras/menus/items/item_info_texts.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/upgrades/module_world.h"

using namespace game;
using namespace test;

using testing::ElementsAre;

namespace {

class ItemInfoTexts : public ModuleTest {};

TEST_F(ItemInfoTexts, PartsOfAnInfoRowAppearWhenSet) {
  const auto row = Make([](GameObject& object) {
    auto info = object.AddComponent<ItemInfoRowView>();
    info->IconObject = Ui::Icon(object, "Icon")->GetGameObject();
    info->ValueText = Ui::Label(object, "Value");
    info->ValueObject = info->ValueText->GetGameObject();
    info->TextElement = Ui::Label(object, "Text");
    info->ShownObject = Ref<GameObject>(&object);
    for (auto& part : {info->IconObject, info->ValueObject, info->TextElement->GetGameObject()}) part->SetActive(false);
    return info;
  });
  row->ShowText("Damage");
  EXPECT_THAT(ShownTexts(row), ElementsAre("Damage"));
  row->ShowValue("12");
  row->ShowIcon("gun");
  EXPECT_THAT(ShownTexts(row), ElementsAre("12", "Damage"));
  EXPECT_EQ(row->IconObject->GetComponent<SpriteByKeyImage>()->Key, "gun");
  row->SetShown(false);
  EXPECT_FALSE(row->IsShown());

  auto panel = Add("Panel")->AddComponent<FourTextPanel>();
  panel->Moved = Add("Moved");
  panel->Moved->GetComponent<RectTransform>()->SetAnchoredPosition({5, 6});
  panel->ResetPosition();
  EXPECT_EQ(panel->Moved->GetComponent<RectTransform>()->AnchoredPosition(), Vector2());
}

}  // namespace
