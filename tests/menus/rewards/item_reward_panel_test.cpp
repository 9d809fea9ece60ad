/*
 * Checks how rewards are presented: a badge on the screen counts the entities that carry a reward,
 * and a panel spawned for one reward shows its caption, grade, badges and picture. A reward points
 * to its item by id, so the item entity is made first and may still lack its name when the panel
 * appears. The number in a caption comes from the pieces or from the value component.
 */
#include "menus/rewards/item_reward_panel.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_text_format.h"
#include "menus/navigation/navigation_world.h"
#include "model/items/item_components.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"
#include "ui/animation/screen_badge.h"

namespace game {
namespace {

class RewardPanels : public testing::Test, protected NavigationWorld {
 protected:
  RewardPanels() : NavigationWorld({"RewardBadgeSystem"}) {}
};

TEST_F(RewardPanels, BadgeCountsRewards) {
  IEntity& early = With(RewardItemComponent());
  auto badge = View<ScreenBadge>("Screen", [](auto&, GameObject& object) { object.AddComponent<Animator>(); });
  EXPECT_EQ(badge->BadgeCount, 1) << "the reward existed before the screen";
  IEntity& late = With(RewardItemComponent());
  EXPECT_EQ(badge->BadgeCount, 2);
  // Removing the component is enough to lower the count; the entities themselves stay.
  for (IEntity* taken : {&early, &late}) taken->RemoveComponentOf<RewardItemComponent>();
  EXPECT_EQ(badge->BadgeCount, 0);
}

class ShownRewards : public testing::Test, protected NavigationWorld {
 protected:
  ShownRewards() : NavigationWorld({"ItemRewardPanelSystem"}) {
    // The provider is registered before a test body can spawn a panel.
    ServiceRegistry::Instance().Register(std::make_shared<ItemModelProvider>());
  }

  template <class... Components>
  EntityId Item(const char* name, const Components&... components) {
    return With(Of<ItemTextComponent>(name), Of<ItemIconComponent>(name), components...).Id();
  }
};

TEST_F(ShownRewards, PanelShowsItemNameAndColourOfGrade) {
  // In these texts {0} is the item name and {1} the number.
  SetText("rewardSingle", "One {0}");
  for (const char* key : {"rewardSeveral", "rewardValue"}) SetText(key, "{1} {0}");
  // The grade number is part of the key, so grade 2 finds this text.
  SetText("rewardGrade2", "Epic");
  const EntityId paint = Item("Sand", CategoryMarker3(), GradeMarker(), Of<GradeComponent>(2)),
                 crate = Item("Crate", CategoryMarker5(), VariantMarker());
  Spawn(ItemRewardPanelPrefab(),
        &With(Of<RewardItemComponent>(paint), Of<RewardPiecesComponent>(std::vector<EntityId>{1})));
  Spawn(ItemRewardPanelPrefab(),
        &With(Of<RewardItemComponent>(crate), Of<RewardPiecesComponent>(std::vector<EntityId>{1, 2})));
  Spawn(ItemRewardPanelPrefab(), &With(Of<RewardItemComponent>(crate), Of<RewardValueComponent>(3, "plain", "winter")));
  EXPECT_THAT(Texts("ItemRewardPanel/Caption"), ElementsAre("One Sand", "2 Crate", "3 Crate (winter)"));
  // The paint is the one item with a grade, so a single tile shows one.
  EXPECT_THAT(Texts("Tile/Grade"), ElementsAre("[Epic]"));
  EXPECT_TRUE(Shown("Badge2") && !Shown("Badge1") && !Shown("OtherIcon"));
  EXPECT_EQ(Shown("Tile")->GetComponent<Image>()->Color(), GradeColors::ForGrade(2));

  const Ref<GradedItemTileView> tile = Shown("Tile")->GetComponent<GradedItemTileView>();
  tile->PreviewMaterials = {New<Material>(Shader::Find(Shader::Define({.Name = "Test/Preview"})))};
  // Preview numbers start at 1: 0 is out of range, and 1 selects the material at index 0.
  EXPECT_THROW(tile->ShowPreview(0), IndexError);
  tile->ShowPreview(1);
  EXPECT_EQ(Shown("Tile/Preview")->GetComponent<Renderer>()->Material(), tile->PreviewMaterials[0]);
  EXPECT_FALSE(tile->PlainObject->ActiveSelf());
}

TEST_F(ShownRewards, LateItemFillsItsPanel) {
  SetText("rewardSingle", "One {0}");
  // The item has an icon but no name yet, so the caption can't be complete until the text
  // component arrives.
  IEntity& item = With(Of<ItemIconComponent>("crate"));
  Spawn(ItemRewardPanelPrefab(),
        &With(Of<RewardItemComponent>(item.Id()), Of<RewardPiecesComponent>(std::vector<EntityId>{1})));
  Give(item, Of<ItemTextComponent>("Crate"));
  EXPECT_EQ(TextOf("ItemRewardPanel/Caption"), "One Crate");
}

TEST_F(ShownRewards, UnknownModuleIsShownAsPreview) {
  RewardUpgradeComponent piecesOfAPaint;
  piecesOfAPaint.Collected = 3;
  piecesOfAPaint.Level = -1;
  // The second number of a pair is the amount collected now. With two new pieces the former amount
  // is that number minus 2: 0 gives -2, and 3 gives 1.
  for (const auto& [upgrade, before] : {std::pair(RewardUpgradeComponent(), 0), {piecesOfAPaint, 3}}) {
    IEntity& reward = With(Of<RewardItemComponent>(Item("Plate", CategoryMarker3())),
                           Of<RewardPiecesComponent>(std::vector<EntityId>{1, 2}), upgrade);
    const auto panel = Spawn(ItemRewardPanelPrefab(), &reward)->GetComponent<ItemRewardPanel>();
    // In both cases the preview takes the place of the tile, and no further pieces are asked for.
    EXPECT_FALSE(Shown("Tile"));
    EXPECT_EQ(std::tuple(panel->PiecesBefore, panel->PiecesNow, panel->PiecesForNextLevel, panel->Count),
              std::tuple(before - 2, before, 0, 2));
  }
}

}  // namespace
}  // namespace game
