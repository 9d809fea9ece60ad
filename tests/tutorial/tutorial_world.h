#pragma once

#include "menus/settings/content_world.h"
#include "platform/ui/ui.h"
#include "tutorial/tutorial_steps.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_overlay.h"
#include "ui/tutorial/tutorial_panels.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace test {

using namespace game;

/// Adds the tutorial overlay to the menu of a test, and helps to create tutorials. The test needs a user.
template <class Base>
class WithTutorials : public Base {
 protected:
  using Describe = std::function<void(TutorialStepTrigger&)>;

  explicit WithTutorials(std::vector<std::string_view> installed = {}) : Base(WithSystems(std::move(installed))) {
    server.Heard.clear();
    Injected<IEngineService>()->AddEventListener(server);
    overlay = Ui::Child(*this->Canvas, "Tutorial", &BuildTutorialOverlay)->template GetComponent<TutorialOverlay>();
  }

  /// Adds a tutorial. The ids of its steps follow the tutorial's id, and each text is "Step" with the step's id.
  IEntity& AddTutorial(int id, int stepCount) {
    IEntity& tutorial = this->Entity("Tutorial");
    tutorial.AddComponentOf<TutorialComponent>().TutorialId = id;
    tutorial.JoinGroup<TutorialGroupComponent>(tutorial.Id());
    for (int stepId = id + 1; stepId <= id + stepCount; ++stepId) {
      IEntity& step = *(steps[stepId] = &this->Entity("Step"));
      step.AddComponentOf<TutorialStepComponent>([&](auto& data) {
        data.StepId = stepId;
        data.Text = FormatText("Step {0}", stepId);
      });
      step.JoinGroup<TutorialGroupComponent>(tutorial.Id());
    }
    return tutorial;
  }

  /// Adds the trigger of a step. The tutorial's id is the step's id, rounded down to a multiple of ten.
  Ref<TutorialStepTrigger> AddTrigger(int stepId, const Describe& describe = {}) {
    return Ui::Add<TutorialStepTrigger>(*this->Canvas, "Trigger", [&](TutorialStepTrigger& trigger) {
      Ui::OwnEntity(*trigger.GetGameObject());
      trigger.Tutorial = stepId / 10 * 10;
      trigger.StepId = stepId;
      trigger.Anchor = this->Canvas->template GetComponent<RectTransform>();
      if (describe) describe(trigger);
    });
  }
  /// Adds a step with a class of its own, about an item.
  template <class Step>
  Ref<Step> AddCustom(int stepId, EntityId item = 0, const std::function<void(Step&)>& describe = {}) {
    steps.at(stepId)->template AddComponentOf<StepItemComponent>().ItemId = item;
    auto step = Ui::Add<Step>(*this->Canvas, "Step", [&](Step& made) {
      if (describe) describe(made);
    });
    AddTrigger(stepId, [&](auto& trigger) { trigger.Kind = StepKind::Custom, trigger.CustomStep = step; });
    return step;
  }

  std::string Said() const {
    return overlay->StepPanel->GetGameObject()->ActiveInHierarchy() ? this->TextOf("Panels/Step/Text") : "";
  }
  void Continue() {
    this->Run(0.5f);
    this->ClickOn(overlay->StepPanel->ContinueButton);
    this->Run(0.5f);
  }
  void Leave() {
    PressButton("Cancel");
    this->Run(0.5f);
    this->ClickOn("LeaveDialog/Body/Leave");
    this->Run(0.5f);
  }

  /// Returns what was sent to the server since the last call: "11" for the start of step 11, "11 done", and "10 id".
  static std::vector<std::string> Told() { return std::exchange(server.Heard, {}); }

  Ref<TutorialOverlay> overlay;
  std::map<int, IEntity*> steps;

 private:
  static std::vector<std::string_view> WithSystems(std::vector<std::string_view> installed) {
    installed.insert(installed.end(),
                     {"TutorialFlowSystem", "TutorialStepSystem", "TutorialQuerySystem", "TutorialSetupSystem"});
    return installed;
  }

  struct Server : game::IEventListener {
    std::vector<std::string> Heard;
    void OnEvent(EcsEvent& event, std::span<IEntity* const>) override {
      if (auto* step = dynamic_cast<TutorialStepStateEvent*>(&event))
        Heard.push_back(FormatText(step->Completed ? "{0} done" : "{0}", step->StepId));
      if (auto* named = dynamic_cast<TutorialIdEvent*>(&event)) Heard.push_back(FormatText("{0} id", named->Id));
    }
  };
  static inline Server server;  // static, because the engine may send events until it is destroyed
};

}  // namespace test
