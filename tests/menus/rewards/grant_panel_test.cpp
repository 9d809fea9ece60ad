/*
 * Spawns the grant panel for entities that carry different sets of grant components and checks
 * which parts appear. A panel fills itself from its entity when spawned and also follows
 * components that are added or replaced afterwards, so the tests cover both orders of arrival. The
 * last test checks the cost rule by itself.
 */
#include "menus/rewards/grant_panel.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/lists/entity_captions.h"
#include "menus/navigation/navigation_world.h"
#include "model/items/entity_looks.h"
#include "model/items/reward_components.h"
#include "ui/gauges/fill_bar.h"

namespace game {
namespace {

class GrantPanel : public testing::Test, protected NavigationWorld {
 protected:
  GrantPanel() : NavigationWorld({"PanelFillSystem", "CaptionFormatSystem", "CaptionCopySystem"}) {}

  template <class... Components>
  IEntity& Show(const Components&... components) {
    // The previous panel goes at once, not at the end of the frame, so text lookups do not find
    // parts of two panels.
    if (panel) Object::DestroyImmediate(panel);
    IEntity& grant = With(components...);
    panel = Spawn(GrantPanelPrefab(), &grant);
    return grant;
  }
  EntityId Item(const char* name) { return Named(name, Of<IconKeyComponent>(name), IconSourceComponent()).Id(); }

  Ref<GameObject> panel;
};

TEST_F(GrantPanel, PanelListsItemsThatHaveIcons) {
  GrantTitlesComponent titles = Of<GrantTitlesComponent>("gift");
  titles.Titles.Add("gift", "A gift");
  // Hidden has no icon components, so its amount of 5 is missing from the counts below.
  const std::vector<IdAmount> items{{Item("Crate"), 2}, {Named("Hidden").Id(), 5}, {Item("Sand"), 1}};
  IEntity& grant = Show(titles, Of<GrantListComponent>(items));
  EXPECT_THAT(Texts("IconCountEntry/Count"), ElementsAre("2", "1"));
  EXPECT_EQ(TextOf("Title"), "A gift");
  EXPECT_FALSE(Shown("GrantPanel/Name")) << "the title has the same text";
  grant.RemoveComponentOf<GrantListComponent>();
  grant.AddComponentOf<GrantListComponent>([&](auto& list) { list.Items = items; });
  NavigationWorld::Run(0.1f);
  EXPECT_THAT(Texts("IconCountEntry/Count"), ElementsAre("2", "1")) << "a new list replaces the previous entries";

  // The table has no title for this key, so the item's name takes the place of the title.
  titles.Key = "other";
  Show(titles, Of<GrantItemComponent>(Item("Crate")));
  EXPECT_EQ(TextOf("Title"), "Crate");
  EXPECT_TRUE(Shown("IconCountEntry") && !Shown("IconCountEntry/Count"));
  // The titles are given after the panel was spawned, and filling it again must not add a second
  // entry.
  Give(Show(Of<GrantItemComponent>(Item("Crate"))), titles);
  NavigationWorld::Run(0.1f);
  EXPECT_EQ(AllShown("IconCountEntry").size(), 1u) << "the titles arrive after the item";
}

TEST_F(GrantPanel, TierWithInvalidColourHasNoFrame) {
  GrantTierComponent tier;
  tier.Titles = tier.IconKeys = {{0, "Gold"}, {1, "Rust"}};
  tier.Colours = {{0, "#FF0000"}, {1, "brownish"}};
  // Tier 0 parses to red, tier 1 has a colour text that can't be parsed, and tier 2 has no entry.
  // The last two end up fully transparent.
  for (Color colour : {Color{1, 0, 0, 1}, Color{0, 0, 0, 0}, Color{0, 0, 0, 0}}) {  // the tables have no third tier
    Show(tier);
    EXPECT_EQ(Shown("IconCountEntry")->GetComponent<Image>()->Color(), colour);
    ++tier.Tier;
  }
}

TEST_F(GrantPanel, PanelShowsProgressBadgesAndFormattedTexts) {
  IEntity& grant = Show(Of<NumberComponent>(4), Of<CostRule>(2, 2, 10), Of<GrantCountComponent>(0, 1),
                        IconKeyComponent(), Of<CaptionFormatComponent>("level {0}"), Of<CaptionNumberComponent>(5));
  EXPECT_FLOAT_EQ(Shown("Bar")->GetComponent<FillBar>()->Fill(), 0.75f);
  EXPECT_TRUE(Shown("ListBadge") && !Shown("CountBadge") && !Shown("IconCountEntry"));
  // Capitals are applied to the heading alone; the caption stored on the entity keeps its lower
  // case.
  EXPECT_EQ(TextOf("Heading"), "LEVEL 5");
  EXPECT_EQ(grant.GetComponentOf<CaptionTextComponent>().Text, "level 5");
  // Doubled braces stand for literal ones, so no number is inserted here.
  Give(grant, Of<CaptionTemplateComponent>("{{new}}"));
  EXPECT_EQ(grant.GetComponentOf<CaptionTextComponent>().Text, "{new}");
  // The format wants two numbers and the entity has one, so the heading stays hidden instead of
  // showing a partial text.
  Show(Of<CaptionFormatComponent>("{0} of {1}"), Of<CaptionNumberComponent>(5));
  EXPECT_FALSE(Shown("GrantPanel/Heading"));
  Show(Of<GrantTitlesComponent>("other"));
  EXPECT_FALSE(Shown("GrantPanel/Name"));
}

TEST(CostRule, CostRisesInStepsUpToCap) {
  CostRule rule = NavigationWorld::Of<CostRule>(2, 100, 250);
  // The cost starts at the second owned item and rises by 100: 0, 100, 200, then 300, which the
  // cap cuts to 250.
  for (auto [owned, cost] : {std::pair{1, 0}, {2, 100}, {3, 200}, {4, 250}}) EXPECT_EQ(rule.CostOf(owned), cost);
  // A cap of 0 means no limit, so four owned items cost the full 300.
  rule.CostCap = 0;
  EXPECT_EQ(rule.CostOf(4), 300);
}

}  // namespace
}  // namespace game
