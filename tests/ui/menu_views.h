/*
 * Builds the fixture for tests of menu views. A test makes a view with Make, joins it to an entity
 * with With, sends events to that entity and reads the outcome from the view, its animator or the
 * notes of NoteSystem.
 */
#pragma once

#include "menus/navigation/link_kind.h"
#include "platform/animation/animator.h"
#include "support/menu_world.h"
#include "ui/menu/text_change_tracker.h"
#include "ui/menu/view_queries.h"

using namespace game;
using testing::ElementsAre;

/// Records opened links and changed texts, and answers queries about objects.
struct NoteSystem : EntityLookup {
  // Static, so tests read it without the system object; it outlives a test and has to be cleared.
  static inline std::vector<std::string> Notes;
  NoteSystem() {
    On<&NoteSystem::NoteLink>();
    On<&NoteSystem::NoteText>();
    On<&NoteSystem::AnswerPair>();
  }
  void NoteLink(OpenLinkEvent& event, Node&) { Notes.emplace_back(event.Kind->Name); }
  void NoteText(TextChangedEvent& event, Node&) { Notes.push_back(event.Current + FormatText(" {0}", event.Elapsed)); }
  void AnswerPair(MenuPairMessage& event) { event.Count = event.First->Name() == "Pair" ? 2 : 1; }
};

/// Sets up a menu with all systems of its screens.
struct MenuViews : testing::Test {
  // The body runs after the member world is built, so notes made during setup are dropped too.
  MenuViews() { NoteSystem::Notes.clear(); }
  template <class T>
  Ref<T> Make(const GameObject::Build& build = {}) {
    return world
        .Add("View",
             [&](GameObject& object) {
               // The components a view may look for come before T, and build comes last so that it
               // can fetch T.
               object.AddComponent<Animator>();
               object.AddComponent<CanvasGroup>();
               object.AddComponent<T>();
               if (build) build(object);
             })
        ->template GetComponent<T>();
  }
  template <class E>
  void Send(IEntity& entity) {
    world.Engine().ScheduleEventOfType<E>(entity);
  }
  IEntity& With(const Ref<Behaviour>& view) {
    IEntity& entity = world.Entity("View");
    // The cast crosses from Behaviour to IComponent and gives null for a view that does not
    // implement both.
    entity.AddComponent(KeepBehaviour(view, dynamic_cast<IComponent*>(&*view)));
    return entity;
  }
  std::vector<std::string> Triggers(const Ref<Behaviour>& view) {
    std::vector<std::string> names;
    for (auto& write : view->GetComponent<Animator>()->Writes()) names.push_back(write.Name);
    return names;
  }

  test::MenuWorld world{[](IEngineService& engine) {
    for (const char* list : {"MenuFolderInstaller.Install", "MenuScreensInstaller.Install", "MenuFlowInstaller.Install",
                             "MenuFeaturesInstaller.RegisterTemplates", "MenuFeaturesInstaller.RegisterSystems"}) {
      Installers::Run(list, engine);
    }
    engine.RegisterSystem<NoteSystem>();
  }};
};
