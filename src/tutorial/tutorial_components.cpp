/*
 * Registers the components that group a tutorial and describe its steps.
 */
#include "tutorial/tutorial_components.h"

namespace game {

REGISTER(TutorialGroupComponent);
REGISTER(TutorialStepComponent);

}  // namespace game
