/*
 * Fills the views that show the user's level, points and progress, and answers
 * LevelProgressRequestEvent for an entity with points and a level table. A newly added view is
 * filled alone from the current user. When the user node itself appears or its level changes,
 * ShowAll fills the views of all three kinds, so it does not matter whether the user or a view
 * comes first.
 */
#include "menus/home/level_progress_view.h"

#include "framework/system.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/level_progress.h"
#include "model/user/level_progress_request.h"
#include "model/user/user_components.h"
#include "platform/ui/text.h"
#include "ui/gauges/fill_bar.h"
#include "ui/numbers/number_text.h"
#include "ui/text/localization.h"

namespace game {

void ProgressFillView::SetFill(float value) { Bar->SetFill(value); }

namespace {

class LevelProgressViewSystem : public EntityLookup {
 public:
  struct PointsNode : Node {
    Has<PointsComponent> Points;
    Has<LevelTableComponent> Table;
  };
  struct UserNode : PointsNode {
    Has<CurrentUserComponent> User;
    Has<LevelComponent> Level;

    // With 20 thresholds, levels 0 to 19 are in the table and level 20 is past its end.
    bool IsInTable() const { return Level->Level >= 0 && Level->Level < std::ssize(Table->Thresholds); }
    std::int32_t Threshold(int level) const { return LevelThresholds::ThresholdAt(Table->Thresholds, level); }
  };
  using TextNode = NodeWith<ProgressTextView>;
  using LevelNode = NodeWith<LevelTextView>;
  using FillNode = NodeWith<ProgressFillView>;

  LevelProgressViewSystem() {
    On<&LevelProgressViewSystem::AnswerProgress>();
    On<&LevelProgressViewSystem::ShowProgressText>();
    On<&LevelProgressViewSystem::ShowUserLevel>();
    On<&LevelProgressViewSystem::ShowProgressFill>();
    On<&LevelProgressViewSystem::ShowAll>();
  }

  void AnswerProgress(LevelProgressRequestEvent& event, PointsNode& asked) {
    const auto thresholds = LevelThresholds::ToReach(asked.Table->Thresholds);
    // Without thresholds the event keeps the progress that its sender put there.
    if (!thresholds.empty()) event.Progress = LevelProgress(asked.Points->Points, thresholds);
  }

  void ShowProgressText(ComponentAddedEvent&, TextNode& view, All<UserNode> user) { ShowText(*view.Its, *user); }
  void ShowUserLevel(ComponentAddedEvent&, LevelNode& view, All<UserNode> user) { ShowLevel(*view.Its, *user); }
  void ShowProgressFill(ComponentAddedEvent&, FillNode& view, All<UserNode> user) { ShowFill(*view.Its, *user); }

  void ShowAll(AnyOf<ComponentAddedEvent, LevelChangedEvent>, UserNode& user, All<NodeList<TextNode>> texts,
               All<NodeList<LevelNode>> levels, All<NodeList<FillNode>> fills) {
    for (LevelNode& view : levels) ShowLevel(*view.Its, user);
    for (TextNode& view : texts) ShowText(*view.Its, user);
    for (FillNode& view : fills) ShowFill(*view.Its, user);
  }

 private:
  void ShowLevel(LevelTextView& view, const UserNode& user) const {
    view.Label->SetContent(FormatText(levelCaption.Text(), user.Level->Level));
  }
  static void ShowText(ProgressTextView& view, const UserNode& user) {
    std::string text = NumberText::FormatLong(user.Points->Points);
    // Past the end of the table there is no next threshold, so the points stand alone.
    if (user.IsInTable()) text += " / " + NumberText::FormatInt(user.Threshold(user.Level->Level));
    view.Label->SetContent(text);
  }
  static void ShowFill(ProgressFillView& view, const UserNode& user) {
    const int level = user.Level->Level;
    // The bar covers only the current level. If the threshold is 200 for level 2 and 500 for level
    // 3, a user of level 3 with 350 points gets (350 - 200) / (500 - 200) = 0.5. Level 1 starts
    // from 0 points.
    const std::int64_t start = user.IsInTable() && level > 1 ? user.Threshold(level - 1) : 0;
    const std::int64_t end = user.IsInTable() ? user.Threshold(level) : 0;
    // Outside the table both ends are 0, which gives a full bar. The comparison also prevents a
    // division by zero when two thresholds are equal.
    view.SetFill(end > start
                     ? Mathf::Clamp01(static_cast<float>(user.Points->Points - start) / static_cast<float>(end - start))
                     : 1);
  }

  const LocalizedKey levelCaption{"level.caption"};
};
INSTALL("MenuPanelsInstaller.Install", 11, LevelProgressViewSystem);

}  // namespace

}  // namespace game
