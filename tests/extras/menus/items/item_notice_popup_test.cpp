#include "extras/menus/items/item_notice_popup.h"

#include "menus/items/item_world.h"

using namespace game;

namespace {

using namespace test;

class ItemNotices : public ItemTest {};

TEST_F(ItemNotices, NoticeIsShownOnlyOnce) {
  auto popup = Make(&ItemNoticePopup::Build);
  IEntity& news = Entity("News");
  news.AddComponentOf<NoticeMarker>();
  EXPECT_TRUE(popup->Show(news));
  Run(0.5f);
  Menu->Back();
  Run(1);
  EXPECT_FALSE(IsActive(popup));
  EXPECT_FALSE(popup->Show(news));
}

}  // namespace
