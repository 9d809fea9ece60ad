#include "account/level_up_animator.h"

#include "platform/ui/image.h"
#include "ui/core/ui_ext.h"
#include "ui/core/ui_tree.h"

namespace game {

Ref<LevelUpAnimator> LevelUpAnimator::Build(GameObject& parent, std::string_view name) {
  const Ref<GameObject> object = Ui::Column(parent, name);
  const Ref<LevelUpAnimator> animator = object->AddComponent<LevelUpAnimator>();
  animator->Animator = object->AddComponent<platform::Animator>();
  animator->Icon = Ui::Icon(*object, "Icon");
  animator->LevelText = Ui::Label(*object, "Level");
  animator->Bar = Ui::Add<DualFillBar>(*object, "Bar", [](DualFillBar& bar) {
    bar.SecondFill = Ui::Add<Image>(*bar.GetGameObject(), "Gain");
    bar.FirstFill = Ui::Add<Image>(*bar.GetGameObject(), "Before");
  });
  animator->ProgressText = Ui::Label(*object, "Progress");
  animator->ExtraObject = Ui::Label(*object, "Extra");
  return animator;
}

float LevelUpAnimator::FillOf(std::int64_t points) const {
  return Mathf::Clamp01(static_cast<float>(points) / static_cast<float>(PerLevel));
}

void LevelUpAnimator::Setup(std::string_view iconKey, std::int64_t value, std::int64_t perLevel, std::int64_t base) {
  Base = base;
  PerLevel = perLevel;
  LevelText->SetContent(FormatText(LevelTextKey.Text(), base));
  Icon->SetKey(iconKey);
  Gained = value - base - Divide(value - base, perLevel) * perLevel;
  if (Gained < 0) Gained += perLevel;
  StartFill = FillOf(Gained);
  Bar->AnimateTo(StartFill, StartFill);
  UiExt::SetActive(*ProgressText, false);
  UiExt::SetActive(*ExtraObject, false);
}

void LevelUpAnimator::Step() {
  if (IsLevelFull() && LevelsToGo > 0) {
    Bar->AnimateTo(StartFill, 1);
    if (LevelsToGo == 1) Animator->SetTrigger(LevelUpTrigger);
    Base += std::exchange(Gained, 0) - PerLevel;
    StartCoroutine(LevelUpStepRoutine());
  }
  if (IsLevelFull() || LevelsToGo > 0) return;
  Bar->AnimateTo(StartFill, FillOf(Base + Gained));
  UiExt::SetActive(*ProgressText, true);
  ProgressText->SetContent(FormatText("{0} / {1}", Base + Gained, PerLevel));
}

Routine LevelUpAnimator::LevelUpStepRoutine() {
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
  StopAllCoroutines();
  Animator->SetTrigger(FinishTrigger);
  StartFill = 0;
  Bar->AnimateTo(FillOf(Base + Gained), FillOf(Base + Gained));
  LevelsToGo = 0;
  Step();
}

void RandomClipPlayer::Play() {
  if (Current) Current->Stop();
  Current = At(Clips, Random::Range(0, static_cast<std::int32_t>(Clips.size())));
  Current->Play();
}

}  // namespace game
