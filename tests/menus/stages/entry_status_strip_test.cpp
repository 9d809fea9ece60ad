/*
 * Fills a strip from a slot count, a table of entry states and a list of collected ids, then reads
 * the children back as one letter per icon.
 */
#include "menus/stages/entry_status_strip.h"

#include "ui/widget_world.h"

namespace game {
namespace {

TEST(EntryStatusStrip, AStripShowsCollectedEntriesAndPlaceholders) {
  WidgetWorld world;
  auto prefab = [](const char* name) { return GameObject::Prefab(name, [](GameObject& object) { Ui::Fill(object); }); };
  auto strip = world.Make<EntryStatusStrip>([&](auto& made, auto&) {
    made.PlaceholderPrefab = prefab("-"), made.NormalPrefab = prefab("n"), made.NotablePrefab = prefab("N");
  });
  // The table lists id 2 before id 1, yet {1, 2} must give "nN": icons follow the collected ids.
  const std::vector<ListEntryState> entries{{.Code = ListEntryState::SecondCount, .EntryId = 2},
                                            {.Code = ListEntryState::FirstCount, .EntryId = 1}};
  auto fill = [&](int slots, std::vector<std::int64_t> ids) {
    strip->Fill(slots, entries, ids);
    std::string icons;
    for (auto& child : strip->GetTransform()->Children()) icons += child->Name()[0];
    return icons;
  };
  EXPECT_EQ(fill(5, {1, 2}), "nN---");
  // Two ids outnumber the one slot, and a repeated id gets an icon each time.
  EXPECT_EQ(fill(1, {2, 2}), "NN");
  // Id 3 has no state in the table, so it takes no slot and a placeholder follows the N.
  EXPECT_EQ(fill(2, {3, 2}), "N-");
}

}  // namespace
}  // namespace game
