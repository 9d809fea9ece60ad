/*
 * Creates the tutorials of the current user and their steps, and removes them when the user goes.
 * When the lobby is ready, each configured name becomes a tutorial entity; its appearance triggers
 * a second handler, which compares the definition with the user's history and creates the steps.
 * Tutorials and steps share a group, through which progress is counted. Two more handlers complete
 * tutorials early and report the current page.
 */
#include "tutorial/tutorial_setup.h"

#include "framework/engine/engine.h"
#include "framework/entities/template_registry.h"
#include "framework/injected.h"
#include "framework/needs/config.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/machine/application.h"

namespace game {

REGISTER(TutorialStepNamesComponent);
REGISTER(TutorialHistoryComponent);
REGISTER(TutorialStepDefinition);

namespace {

class TutorialSetupSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<TutorialStepNamesComponent> Names;
  };
  struct HistoryNode : Node {
    Has<TutorialHistoryComponent> History;
  };
  struct TutorialNode : Node {
    Has<TutorialStepDefinition> Definition;
    Has<TutorialGroupComponent> Group;
  };
  // Adds the id to the node, which `OnEnsureMarker` needs to find a tutorial.
  struct KnownNode : TutorialNode {
    Has<TutorialComponent> Tutorial;
  };
  using StepNode = NodeWith<TutorialStepComponent>;

  TutorialSetupSystem() {
    On<&TutorialSetupSystem::OnCreateSteps>();
    On<&TutorialSetupSystem::OnEnsureMarker>();
    On<&TutorialSetupSystem::OnQueryProgress>();
    On<&TutorialSetupSystem::OnStartStep>();
    On<&TutorialSetupSystem::OnUserGone>();
  }

  void OnCreateSteps(LobbyReadyEvent&, UserNode& user) {
    const auto& arguments = Application::Arguments();
    if (std::find(arguments.begin(), arguments.end(), SkipTutorialsSwitch) != arguments.end()) return;
    if (user.Entity->HasComponentOf<TutorialsDisabledComponent>()) return;
    // Loops over a copy, so that handlers reacting to the new entities can't change the list
    // during the loop.
    const auto names = user.Names->Names;
    for (auto& name : names) {
      if (config->HasConfig(name) && config->GetConfig(name)->HasKey("definition")) {
        CreateEntityWithTemplateType<TutorialTemplate>(name);
      } else {
        Logger->Format(LogLevel::Warn, "Tutorial {0} skipped: it has no configuration", name);
      }
    }
  }

  /// Completes a tutorial that the player does not need any more. The id of a running tutorial only reports a step.
  void OnEnsureMarker(TutorialIdEvent& done, NodeWith<CurrentUserComponent>&, All<NodeList<KnownNode>> tutorials) {
    // Skips running tutorials, and stops after the first other one with this id.
    for (KnownNode& tutorial : tutorials) {
      if (tutorial.Tutorial->TutorialId != done.Id || tutorial.Entity->HasComponentOf<RunningTutorialComponent>())
        continue;
      return void(tutorial.Entity->AddComponentIfAbsent<TutorialCompletedComponent>());
    }
  }

  void OnQueryProgress(StepPageQueryEvent& query, StepNode&, Joined<TutorialGroupComponent, NodeList<StepNode>> all) {
    // The page number starts at 1 and grows with each finished step: with 4 visible steps, 2 of
    // them done, the player is on page 3.
    query.PageIndex = 1;
    for (StepNode& step : all) {
      if (step.Its->IsOptional && step.Its->Text.empty()) continue;  // the player does not see such a step
      ++query.PageCount;
      query.PageIndex += step.Entity->HasComponentOf<StepDoneComponent>();
    }
  }

  // A user without a history counts as a newcomer. With 5 hours played, a definition that isn't
  // meant for players is completed at once and gets no steps.
  void OnStartStep(ComponentAddedEvent&, TutorialNode& tutorial, All<Optional<HistoryNode>> user) {
    // A copy, because the loop below creates entities while it reads the steps.
    const TutorialStepDefinition definition = *tutorial.Definition;
    const bool isDone = user && ListContains(user->History->Done, definition.Key);
    const bool isPlayer = user && user->History->HoursPlayed != 0;
    const bool isWanted = isPlayer ? definition.ForPlayers : definition.ForNewcomers;
    // A tutorial that is done but still wanted is completed here and yet gets its steps below,
    // each marked as done.
    if (isDone || !isWanted) tutorial.Entity->AddComponentIfAbsent<TutorialCompletedComponent>();
    if (!isWanted) return;
    for (auto& [key, number] : definition.Steps) {
      // The template's path is the prefix followed by the step's key, and the number becomes the
      // entity's id.
      IEntity& step = CreateEntityFromTemplateId(number, definition.Prefix + key);
      auto* made = step.TryGetComponentOf<TutorialStepComponent>();
      if (made && made->IsOptional) step.AddComponentOf<OptionalStepMarker>();
      if (isDone) step.AddComponentOf<StepDoneComponent>();
      // Joining the group lets `OnQueryProgress` count the step and `OnUserGone` delete it.
      tutorial.Group->AddTo(step);
    }
  }

  void OnUserGone(ComponentRemovedEvent&, NodeWith<CurrentUserComponent>&,
                  All<NodeList<NodeWith<TutorialGroupComponent>>> tutorialsAndSteps) {
    // Collects shared pointers first, because deleting entities while walking the node list could
    // change that list. They also keep each entity alive until its turn.
    std::vector<std::shared_ptr<IEntity>> made;
    for (auto& node : tutorialsAndSteps) made.push_back(node.Entity->Share());
    for (auto& entity : made) DeleteEntity(*entity);
  }

 private:
  static bool ListContains(const std::vector<std::string>& list, const std::string& key) {
    return std::find(list.begin(), list.end(), key) != list.end();
  }

  static inline Injected<IConfigProvider> config;
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, TutorialSetupSystem);

// `OnCreateSteps` creates its entities by template type, so the templates must be registered
// before the lobby is ready.
void RegisterTutorialTemplates(IEngineService& engine) {
  engine.Templates().Register<TutorialTemplate>();
  engine.Templates().Register<TutorialStepTemplate>();
}
INSTALL("MenuFeaturesInstaller.RegisterTemplates", 500, RegisterTutorialTemplates);

}  // namespace
}  // namespace game
