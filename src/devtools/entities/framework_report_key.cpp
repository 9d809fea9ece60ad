/*
 * Writes a description of the entities to the program's output, between two marker lines.
 */
#include "devtools/entities/framework_report_key.h"

#include "framework/entities/debug_text.h"
#include "platform/machine/application.h"
#include "ui/menu/menu_scene.h"

namespace game {

void FrameworkReportKey::Update() {
  if (!Input::GetKeyUp(Key)) return;
  Application::WriteLine("Report of the framework:");
  Application::WriteLine(EntityDump::Describe(true));
  Application::WriteLine("End of the report");
}

namespace {

// The component lives on the menu's root object, so it gets updates as long as that does.
void ListenInMenu(MenuScene& scene) { scene.Root->AddComponent<FrameworkReportKey>(); }
MENU_PART(500, ListenInMenu);

}  // namespace
}  // namespace game
