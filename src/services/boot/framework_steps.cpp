/*
 * Composes the framework synchronously, so the step completes when Compose returns.
 */
#include "services/boot/framework_steps.h"

#include "framework/engine/composition.h"

namespace game {

void FrameworkStep::Run() { FrameworkComposition::Compose(); }

}  // namespace game
