/*
 * Checks how the components of an entity decide what its views show. A popup is built and bound to
 * an entity, the test adds and removes components, and the systems named in the fixture carry the
 * changes to the label and the icon. A last test asks for the icon of an item directly, without a
 * view.
 */
#include "model/items/entity_looks.h"

#include "menus/navigation/navigation_world.h"
#include "model/items/item_components.h"
#include "ui/entities/icon_views.h"
#include "ui/entities/popup_builder.h"

namespace game {
namespace {

class LooksOfEntities : public testing::Test, protected NavigationWorld {
 protected:
  LooksOfEntities() : NavigationWorld({"EntityViewStyleSystem", "EntityTextLabelSystem", "PopupSubjectGroupSystem"}) {}
};

TEST_F(LooksOfEntities, APopupShowsTheTextAndIconOfItsEntity) {
  auto popup = Object::Instantiate(SubjectPopupPrefab(), Canvas->GetTransform());
  PopupBuilder::Init(5, popup, "", false).EnsureComponentsB().Show();
  IEntity& entity = EntityOf(popup);
  EXPECT_EQ(entity.GetComponentOf<PopupSubjectGroupComponent>().Key, 5);
  auto icon = popup->GetComponentInChildren<StateIconView>();
  // Set before the marker arrives, because the image takes this colour once the entity is marked
  // and returns to white without the marker.
  icon->ColourMarked = Color::Green;
  // Two colours are given; with SecondLookMarker the label takes the second one, blue.
  Give(entity, Of<TextComponent>("Bob"), SecondLookMarker(), Of<TextColoursComponent>(Color::Red, Color::Blue),
       Of<IconKeyComponent>("face"));
  EXPECT_EQ(TextOf("Name"), "Bob");
  EXPECT_EQ(Shown("Name/Label")->GetComponent<Text>()->Color(), Color::Blue);
  EXPECT_EQ(icon->Icon->Key, "face");
  Give(entity, MarkedIconMarker());
  EXPECT_EQ(icon->GetComponent<Image>()->Color(), Color::Green);
  EXPECT_EQ(icon->StateIcon->Key, "");
  Give(entity, ActiveIconMarker());
  EXPECT_EQ(icon->StateIcon->Key, "check");
  entity.RemoveComponentOf<IconKeyComponent>();
  entity.RemoveComponentOf<MarkedIconMarker>();
  EXPECT_EQ(icon->GetComponent<Image>()->Color(), Color::White);
  icon->ShowIcon = true;
  Give(entity, Of<IconKeyComponent>("other"));
  EXPECT_EQ(icon->Icon->Key, "face") << "the icon of the popup is fixed";
}

TEST_F(LooksOfEntities, AnItemWithoutAnIconKeyUsesItsItemIcon) {
  IEntity& item = With(Of<IconKeyComponent>(""), Of<ItemIconComponent>("gun"));
  EXPECT_EQ(EntityLooks::IconOf(item), "gun");
}

}  // namespace
}  // namespace game
