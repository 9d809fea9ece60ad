/*
 * Fills two kinds of menu content as soon as their components are added: a list view receives the
 * items of its source, and a reward line receives its title, name, icon and two amounts. The name
 * comes from a shared table, the rest from components on the line's own entity. When a tagged
 * popup closes, the user's entity gets an event about it.
 */
#include "extras/menus/rewards/reward_lines.h"

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "menus/navigation/popup_queue.h"
#include "model/user/current_user.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"
#include "ui/popups/popup_base.h"
#include "ui/popups/popup_events.h"
#include "ui/text/server_text.h"

namespace game {

REGISTER(RewardCountsComponent);
REGISTER(RewardTextComponent);
REGISTER(ListSourceComponent);

namespace {

class ItemPopupSystem : public EntityLookup {
 public:
  ItemPopupSystem() {
    On<&ItemPopupSystem::AssignList>();
    On<&ItemPopupSystem::CloseItemPopup>();
  }

  void AssignList(ComponentAddedEvent&, NodeWith<ListViewComponent>& list,
                  All<Optional<NodeWith<ListSourceComponent>>> source) {
    // The source is optional, so a list view that is added without one gets an empty list instead
    // of being left out.
    list.Its->View->SetItems(source ? source->Its->Items : std::vector<EntityId>());
  }

  void CloseItemPopup(PopupClosedEvent&, NodeWith<ItemPopupTag>& popup, All<NodeWith<CurrentUserComponent>> user) {
    popup.Its->GetComponent<PopupBase>()->Close();
    ScheduleEventOfTypeOnNode<ItemPopupClosedEvent>(*user);
  }
};
INSTALL("PopupFeatureInstaller.Install", 1, ItemPopupSystem);

class RewardLineSystem : public EntityLookup {
 public:
  struct LineNode : Node {
    Has<RewardCountsComponent> Counts;
    Has<RewardTextComponent> Texts;
    Has<RewardLineView> View;
  };

  RewardLineSystem() { On<&RewardLineSystem::FillRewardRow>(); }

  void FillRewardRow(ComponentAddedEvent&, LineNode& line, All<NodeWith<RewardNamesComponent>> names) {
    line.View->TitleLabel->SetContent(line.Texts->Title);
    // The same index picks the name and the icon, so both belong to one rank.
    line.View->NameLabel->SetContent(ServerText::At(names->Its->Names, line.Counts->Index));
    ShowNumberIcon(*line.View->Icon, line.Counts->Index);
    ShowCount(*line.View->FirstCount, line.Texts->CountUnit, line.Counts->First);
    ShowCount(*line.View->SecondCount, line.Texts->CountUnit, line.Counts->Second);
  }

 private:
  static void ShowCount(Text& label, std::string_view unit, std::int64_t count) {
    // A count of zero or less leaves its label untouched and inactive. With the unit "XP" and a
    // count of 50 the label reads "XP 50".
    if (count <= 0) return;
    label.SetContent(FormatText("{0} {1}", unit, count));
    UiExt::SetActive(label, true);
  }
};
INSTALL("PopupFeatureInstaller.Install", 2, RewardLineSystem);

}  // namespace

}  // namespace game
