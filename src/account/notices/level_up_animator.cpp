/*
 * Shows a notice with a progress bar when the player gains levels. The system compares the current
 * level with the last one shown, derives the progress from the table of thresholds and hands both
 * to the notice, which hides itself after a while. The animator fills the bar once for each gained
 * level: `Step` starts a coroutine that pauses and calls `NextLevel`, which calls `Step` again
 * until no level is left. `Setup` must come before the values for the animation are set, because
 * it overwrites them.
 */
#include "account/notices/level_up_animator.h"

#include "framework/system.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/numbers/number_text.h"

namespace game {

namespace {

/// Shows each new level once: immediately, or as soon as the menu is visible.
class LevelUpSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<LevelComponent> Level;
    Has<PointsComponent> Points;
    Has<LevelTableComponent> Table;
  };
  using NoticeNode = NodeWith<LevelUpNotice>;

  LevelUpSystem() {
    On<&LevelUpSystem::Remember>();
    On<&LevelUpSystem::Show>();
  }

  // The level that the user already has counts as shown, so it causes no notice.
  void Remember(ComponentAddedEvent&, UserNode& user) { shownLevel = user.Level->Level; }

  void Show(AnyOf<When<LevelChangedEvent, UserNode>, When<ComponentAddedEvent, NoticeNode>>, All<UserNode> user,
            All<NoticeNode> notice) {
    // Going from level 4 to 6 gives 2, and a repeated call gives 0 and stops below. A drop in
    // level gives a negative number and lowers the remembered level.
    const int level = user->Level->Level, gained = level - std::exchange(shownLevel, level);
    const std::vector<std::int32_t>& steps = user->Table->Thresholds;
    if (gained < 1 || steps.size() < 2) return;
    // The search leaves out the first and the last threshold, so `next[-1]` and `next[0]` both
    // exist for any number of points. With thresholds 0, 100, 300, 600 and 150 points, `next` is
    // 300, a level takes 200 points and the progress is 50.
    const auto next = std::upper_bound(steps.begin() + 1, steps.end() - 1, user->Points->Points);
    // At least 1, because `FillOf` divides by it.
    const std::int64_t perLevel = std::max(next[0] - next[-1], 1);
    // Set before `Show`, which runs `Step`, where the flag is read. With four thresholds, level 4
    // is the last.
    notice->Its->Animator->IsLastLevel = level >= std::ssize(steps);
    // The upper limit keeps the remainder below a full level. In the example above, 700 points
    // would give 400 of 300, which becomes 299.
    notice->Its->Show(level, gained, std::clamp<std::int64_t>(user->Points->Points - next[-1], 0, perLevel - 1),
                      perLevel);
  }

 private:
  int shownLevel = 0;
};
INSTALL("NoticesInstaller.Install", 500, LevelUpSystem);

void BuildLevelUpNotice(MenuScene& scene) { LevelUpNotice::Build(*scene.Panels); }
MENU_PART(500, BuildLevelUpNotice);

/// Returns clips that light up the notice at each new level.
Controller LevelClips() {
  Controller clips;
  clips.State("Rest");
  for (const std::string_view trigger : {LevelUpAnimator::LevelUpTrigger, LevelUpAnimator::FinishTrigger})
    clips.State(trigger, 0.3f).On(trigger).Write(&CanvasGroup::Alpha, 0.4f, 1).Then("Rest");
  return clips;
}

}  // namespace

Ref<LevelUpAnimator> LevelUpAnimator::Build(GameObject& parent, std::string_view name) {
  const Ref<GameObject> object =
      Ui::Column(parent, name, [](GameObject& notice) { UiSurface::Window(notice)->RaycastTarget = false; });
  const Ref<LevelUpAnimator> animator = object->AddComponent<LevelUpAnimator>();
  animator->Animator = object->AddComponent<platform::Animator>();
  animator->Animator->Controller = LevelClips();
  object->AddComponent<CanvasGroup>()->BlocksRaycasts = false;  // so that clicks reach the controls behind the notice
  // Lets the icon and the bar keep their preferred heights instead of being stretched to fill the
  // column.
  object->GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  const auto setHeight = [](const Component& part, float height) {
    part.GetGameObject()->AddComponent<LayoutElement>()->SetPreferredHeight(height);
  };
  animator->Icon = Ui::Icon(*object, "Icon");
  animator->Icon->GetComponent<Image>()->SetColor(UiSurface::Main);
  setHeight(*animator->Icon, 56);
  animator->LevelText = Ui::Title(*object, "Level");
  animator->Bar = Ui::Add<DualFillBar>(*object, "Bar", [](DualFillBar& bar) { bar.AddFills(); });
  setHeight(*animator->Bar, FillBar::Thickness);
  animator->ProgressText = Ui::Label(*object, "Progress");
  animator->ProgressText->SetColor(UiSurface::QuietText);
  for (const auto& text : {animator->LevelText, animator->ProgressText}) text->SetAlignment(TextAnchor::MiddleCenter);
  animator->ExtraObject = Ui::Label(*object, "Extra");
  return animator;
}

// `PerLevel` must not be 0. For 50 of 200 points the result is 0.25; values outside the range end
// at 0 or 1.
float LevelUpAnimator::FillOf(std::int64_t points) const {
  return Mathf::Clamp01(static_cast<float>(points) / static_cast<float>(PerLevel));
}

void LevelUpAnimator::Setup(std::string_view iconKey, std::int64_t value, std::int64_t perLevel, std::int64_t base) {
  Base = base;
  PerLevel = perLevel;
  LevelText->SetContent(FormatText(LevelTextKey.Text(), base));
  Icon->SetKey(iconKey);
  // Keeps the remainder within the current level: with base 0 and 100 per level, 250 gives 50. A
  // negative remainder is raised by one level, so -30 gives 70.
  Gained = value - base - Divide(value - base, perLevel) * perLevel;
  if (Gained < 0) Gained += perLevel;
  StartFill = FillOf(Gained);
  // Equal start and end place the bar without a movement.
  Bar->AnimateTo(StartFill, StartFill);
  UiExt::SetActive(*ProgressText, false);
  UiExt::SetActive(*ExtraObject, false);
}

// Fills one level per call. With 450 points gained, 200 per level and two levels to go, `Base`
// becomes 250 and then 50, and the third call shows "50 / 200".
void LevelUpAnimator::Step() {
  if (IsLevelFull() && LevelsToGo > 0) {
    Bar->AnimateTo(StartFill, 1);
    // The light effect plays once, with the last gained level, however many there are.
    if (LevelsToGo == 1) Animator->SetTrigger(LevelUpTrigger);
    // Moves the gained points into `Base` and takes off one level, so the sum of both falls by
    // exactly `PerLevel`.
    Base += std::exchange(Gained, 0) - PerLevel;
    StartCoroutine(LevelUpStepRoutine());
  }
  // Also ends the call that has just started the coroutine, because `LevelsToGo` is lowered later,
  // in `NextLevel`.
  if (IsLevelFull() || LevelsToGo > 0) return;
  if (IsLastLevel) return Bar->AnimateTo(StartFill, 1);  // there are no points to reach
  Bar->AnimateTo(StartFill, FillOf(Base + Gained));
  UiExt::SetActive(*ProgressText, true);
  ProgressText->SetContent(NumberText::FormatLong(Base + Gained) + " / " + NumberText::FormatLong(PerLevel));
}

Routine LevelUpAnimator::LevelUpStepRoutine() {
  // Leaves time to see the full bar before `NextLevel` empties it.
  co_await Seconds(Pause);
  NextLevel();
}

void LevelUpAnimator::NextLevel() {
  StartFill = 0;
  Bar->AnimateTo(0, 0);
  --LevelsToGo;
  Step();
}

void LevelUpAnimator::ShowFinal() {
  // A pending step would otherwise still call `NextLevel` and take `LevelsToGo` below 0.
  StopAllCoroutines();
  Animator->SetTrigger(FinishTrigger);
  StartFill = 0;
  Bar->AnimateTo(FillOf(Base + Gained), FillOf(Base + Gained));
  // Zero before `Step`, so that it does not start filling levels again.
  LevelsToGo = 0;
  Step();
}

Ref<LevelUpNotice> LevelUpNotice::Build(GameObject& parent) {
  return Ui::Add<LevelUpNotice>(parent, "LevelUp", [](LevelUpNotice& notice) {
    Ui::Place(*notice.GetGameObject(), {0.5f, 1}, {0, -370}, {400, 180});  // below the rewards on the home screen
    Ui::OwnEntity(*notice.GetGameObject());
    notice.Animator = LevelUpAnimator::Build(*notice.GetGameObject(), "Gain");
    notice.Hide();
  });
}

void LevelUpNotice::Show(int level, int levelsGained, std::int64_t points, std::int64_t perLevel) {
  Hide();  // ends the animation of an earlier level
  // Active before `Step`, which may start a coroutine on the animator.
  UiExt::SetActive(*Animator, true);
  Animator->Setup("rank", 0, perLevel, 0);
  // Replaces the text that `Setup` made from the base 0.
  Animator->LevelText->SetContent(FormatText(Animator->LevelTextKey.Text(), level));
  // The total includes the full levels: two levels of 200 and 50 points give 450, from which
  // `Step` takes 200 each time.
  Animator->Gained = levelsGained * perLevel + points;
  Animator->LevelsToGo = levelsGained;
  Animator->Step();
  // Removes the pending `Hide` of an earlier notice, which would end this one too soon.
  CancelInvoke();
  InvokeAfter(Duration, &LevelUpNotice::Hide);
}

// Stops the clip chosen before, so that two do not overlap. The upper bound is exclusive, so 3
// clips give an index from 0 to 2; `Clips` must not be empty.
void RandomClipPlayer::Play() {
  if (Current) Current->Stop();
  Current = At(Clips, Random::Range(0, static_cast<std::int32_t>(Clips.size())));
  Current->Play();
}

}  // namespace game
