#pragma once

#include "framework/template.h"
#include "net/protocol/shared_marker.h"
#include "ui/tutorial/tutorial_components.h"

namespace game {

/// On the user: the configurations of the tutorials that the player can do.
struct TutorialStepNamesComponent : PlainComponent, SharedMarker {
  std::vector<std::string> Names;
  FIELDS(PlainComponent, Names)
};

/// On the user: the tutorials that were done before, and the hours played.
struct TutorialHistoryComponent : PlainComponent, SharedMarker {
  std::vector<std::string> Done;
  float HoursPlayed = 0;
  FIELDS(PlainComponent, Done, HoursPlayed)
};

/// The definition of a tutorial.
struct TutorialStepDefinition : PlainComponent {
  std::string Key;                              // identifies the tutorial in the player's history
  std::string Prefix;                           // beginning of the names of the steps' configurations
  OrderedMap<std::string, std::int64_t> Steps;  // template ids of the steps, by the rest of their configuration's name
  bool ForPlayers = true, ForNewcomers = true;
  FIELDS(PlainComponent, Key, Prefix, Steps, ForPlayers, ForNewcomers)
};

struct TutorialTemplate : IEntityTemplate {
  TemplateId Id{0x7701, "", Append};
  Declares<TutorialStepDefinition> Definition{"definition", DeclareOptions::AutoAdd};
  Declares<TutorialComponent> Tutorial{"tutorial", DeclareOptions::OptionalAutoAdd};
  Declares<TutorialPrerequisitesComponent> Prerequisites{"prerequisites", DeclareOptions::OptionalAutoAdd};
  Declares<TutorialGroupComponent> Steps{DeclareOptions::AutoAdd};
};
struct TutorialStepTemplate : IEntityTemplate {
  static constexpr std::int64_t Number = 0x7702;
  TemplateId Id{Number, "", Append};
  Declares<TutorialStepComponent> Step{"step", DeclareOptions::AutoAdd};
  Declares<StepItemComponent> Item{"item", DeclareOptions::OptionalAutoAdd};
  Declares<StepTagsComponent> Tags{"tags", DeclareOptions::OptionalAutoAdd};
};

constexpr std::string_view SkipTutorialsSwitch = "-skiptutorials";  // command-line switch

}  // namespace game
