/*
 * Checks that HoverListPanel holds one popup for each key while entries are added, removed and
 * cleared.
 */
#include "ui/popups/hover_list_panel.h"

#include "content/pictures/sprite_by_key_image.h"
#include "ui/entities/popup_builder.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct HoverLists : SmallViews {};

TEST_F(HoverLists, AListHasOneEntryForEachKey) {
  auto list = Make<HoverListPanel>([](auto& made, GameObject& object) {
    made.EntryPrefab = SubjectPopupPrefab();
    auto mark = made.EntryPrefab->template GetComponentInChildren<PopupIconHolder>(true)->Icon;
    mark->Keys = {"zero", "one"}, mark->Names = {"0", "1"};
    made.Container = object.GetTransform();
  });
  // Key 5 comes twice, so three calls leave two popups. The search includes inactive objects, so a
  // hidden duplicate would be counted.
  for (EntityId key : {5, 6, 5}) list->AddEntry(key, "Anvil", "icon", 1);
  EXPECT_EQ(list->GetComponentsInChildren<PopupPanel>(true).size(), 2u);
  list->RemoveEntry(5);
  // The frame lets the removal take effect before the children are read again.
  world.Frame();
  EXPECT_EQ(list->GetComponentInChildren<PopupPanel>(true)->SubjectId, 6);
  list->Clear();
  world.Frame();
  EXPECT_FALSE(list->GetComponentInChildren<PopupPanel>(true));
}

}  // namespace
}  // namespace game
