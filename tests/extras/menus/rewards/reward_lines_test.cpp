#include "extras/menus/rewards/reward_lines.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/navigation/navigation_world.h"
#include "ui/building/ui_tree.h"
#include "ui/popups/popup_window.h"

namespace game {
namespace {

class RewardLines : public testing::Test, protected NavigationWorld {
 protected:
  RewardLines() : NavigationWorld({"ItemPopupSystem", "RewardLineSystem"}) {}
};

TEST_F(RewardLines, ClosingItemPopupNotifiesServer) {
  auto popup = AddPopupWindow<PopupBase>(*Canvas, "Item", {300, 300},
                                         [](auto&, GameObject& window) { window.AddComponent<ItemPopupTag>(); });
  popup->Show();
  Pass(0.5f);
  popup->CloseAndNotify();
  EXPECT_EQ(Count("ItemPopupClosedEvent"), 1);
}

TEST_F(RewardLines, LineHidesMissingCounts) {
  With(Of<RewardNamesComponent>(std::vector<std::string>{"Recruit", "Private"}));
  auto line = Make<RewardLineView>([](RewardLineView& view, GameObject& object) {
    Ui::OwnEntity(object);
    view.TitleLabel = Ui::Label(object, "Title");
    view.NameLabel = Ui::Label(object, "Rank");
    view.Icon = Ui::Icon(object, "Icon");
    view.Icon->Names = view.Icon->Keys = {"0", "1"};
    view.FirstCount = Ui::HiddenLabel(object, "Count");
    view.SecondCount = Ui::HiddenLabel(object, "Count");
  });
  Give(EntityOf(line->GetGameObject()), Of<RewardCountsComponent>(0, 5, 1), Of<RewardTextComponent>("New rank", "+"));
  EXPECT_THAT(TextsIn(line), ElementsAre("New rank", "Private", "+ 5"));
  EntityOf(line->GetGameObject()).RemoveComponentOf<RewardCountsComponent>();
  Give(EntityOf(line->GetGameObject()), Of<RewardCountsComponent>(0, 5, 2));
  EXPECT_THAT(TextsIn(line), ElementsAre("New rank", "", "+ 5")) << "beyond all ranks";
}

}  // namespace
}  // namespace game
