/*
 * Registers the components for tutorials and their steps, and the events that client and server
 * exchange about them.
 */
#include "ui/tutorial/tutorial_components.h"

namespace game {

REGISTER(TutorialsDisabledComponent);
REGISTER(TutorialGroupComponent);
REGISTER(TutorialComponent);
REGISTER(TutorialPrerequisitesComponent);
REGISTER(TutorialStepComponent);
REGISTER(StepItemComponent);
REGISTER(StepTagsComponent);
REGISTER(TutorialStepStateEvent);
REGISTER(TutorialIdEvent);
REGISTER(TutorialAnswerEvent);

}  // namespace game
