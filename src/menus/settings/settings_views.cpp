#include "menus/settings/settings_views.h"

#include "account/current_user.h"
#include "framework/system.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/selectable.h"
#include "ui/core/animated_counter_text.h"
#include "ui/core/tooltip.h"

namespace game {
namespace {

class CounterPairSystem : public EntityLookup {
 public:
  struct PairNode : Node {
    Has<CounterPairComponent> Pair;
  };
  struct ViewNode : Node {
    Has<CounterPairView> View;
  };

  CounterPairSystem() {
    On<&CounterPairSystem::Add>();
    On<&CounterPairSystem::Clear>();
    On<&CounterPairSystem::ShowFirst>();
    On<&CounterPairSystem::ShowSecond>();
  }

  void Add(CounterPairAddEvent& event, PairNode& counters) {
    counters.Pair->First = WrapAdd(counters.Pair->First, event.First);
    counters.Pair->Second = WrapAdd(counters.Pair->Second, event.Second);
    ScheduleEventOfTypeOnNode<FirstCounterChangedEvent>(counters);
    ScheduleEventOfTypeOnNode<SecondCounterChangedEvent>(counters);
  }

  void Clear(CounterPairClearEvent&, PairNode& counters) { counters.Pair->First = counters.Pair->Second = 0; }

  void ShowFirst(FirstCounterChangedEvent&, PairNode& counters, Each<All<ViewNode>> view) {
    if (IsOwn(counters) && !view->View->ShowsSecond) view->View->AnimateTo(counters.Pair->First);
  }

  void ShowSecond(SecondCounterChangedEvent&, PairNode& counters, Each<All<ViewNode>> view) {
    if (IsOwn(counters) && view->View->ShowsSecond) view->View->AnimateTo(counters.Pair->Second);
  }

 private:
  static bool IsOwn(const PairNode& counters) { return counters.Entity->HasComponentOf<CurrentUserComponent>(); }
};
INSTALL("SettingsInstaller.Install", 500, CounterPairSystem);

}  // namespace

REGISTER(CounterPairComponent);
REGISTER(CounterPairAddEvent);
REGISTER(CounterPairClearEvent);

void GraphicsPanelFooter::ShowChanged(bool qualityChanged, bool anyChanged) {
  ChangedObjectA->SetActive(anyChanged);
  ChangedObjectB->SetActive(anyChanged);
  SetQualityChanged(qualityChanged);
}

void GraphicsPanelFooter::ShowAboveDetected(bool above, bool isCurrent) {
  AboveDetectedObject->SetActive(above && !isCurrent);
  AboveDetectedActiveObject->SetActive(above && isCurrent);
}

void GraphicsPanelFooter::SetQualityChanged(bool value) {
  QualityChanged = value;
  QualityChangedObject->SetActive(value);
}

void CustomGraphicsRow::SetAvailable(bool available) {
  GetComponent<TooltipSource>()->IsOn = !available;
  GetComponent<CanvasGroup>()->Interactable = available;
}

void FrameRateRowView::SetInteractable(bool interactable) {
  First->SetInteractable(interactable);
  Second->SetInteractable(interactable);
}

bool ClosablePanel::Close() {
  if (!Panel->ActiveSelf()) return false;
  Panel->SetActive(false);
  Extra->SetActive(false);
  return true;
}

std::int64_t CounterPairView::Value() const { return Counter->Value(); }
void CounterPairView::AnimateTo(std::int64_t value) { Counter->AnimateTo(value); }
void CounterPairView::SetImmediate(std::int64_t value) { Counter->SetImmediate(value); }

}  // namespace game
