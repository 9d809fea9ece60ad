#include "support/chosen_systems.h"

#include "framework/install.h"

void test::InstallChosen(game::IEngineService& engine, const std::set<std::string>& names) {
  std::set<std::string> unknown = names;
  for (const std::string& list : game::Installers::Lists()) {
    const bool isWhole = names.contains(list);
    unknown.erase(list);
    for (const game::Installers::Entry& entry : game::Installers::ListOf(list)) {
      const std::string name(entry.Name);
      if (!isWhole && !names.contains(name)) continue;
      unknown.erase(name);
      entry.Install(engine);
    }
  }
  if (!unknown.empty()) throw platform::KeyNotFoundError("nothing installs " + *unknown.begin());
}
