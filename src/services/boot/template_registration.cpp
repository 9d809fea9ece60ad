/*
 * Runs the installers of the template list from Initialize, not from Run.
 */
#include "services/boot/template_registration.h"

#include "framework/install.h"

namespace game {

void TemplateRegistrationModule::Initialize() { Installers::Run("TemplateRegistrationModule", *EngineService); }

}  // namespace game
