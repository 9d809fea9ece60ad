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

/// What a tutorial consists of.
struct TutorialStepDefinition : PlainComponent {
  std::string Key;                              // by which it is known to have been done
  std::string Prefix;                           // of the configurations of its steps
  OrderedMap<std::string, std::int64_t> Steps;  // configuration and template of each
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

constexpr std::string_view SkipTutorialsSwitch = "-skiptutorials";  // of the command line

}  // namespace game
