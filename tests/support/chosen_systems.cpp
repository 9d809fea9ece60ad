/*
 * Walks the game's installer lists once and strikes each requested name off a set when it is
 * found, so what remains at the end is unknown.
 */
#include "support/chosen_systems.h"

#include "framework/install.h"

void test::InstallChosen(game::IEngineService& engine, const std::set<std::string>& names) {
  std::set<std::string> missing = names;
  for (const std::string& list : game::Installers::Lists()) {
    const bool isWhole = missing.erase(list) > 0;
    for (const game::Installers::Entry& entry : game::Installers::ListOf(list)) {
      // This erase also runs when the whole list is wanted, so a system named together with its
      // list does not count as missing.
      const bool isChosen = missing.erase(std::string(entry.Name)) > 0;  // some systems are in two lists
      if (isWhole || isChosen) entry.Install(engine);
    }
  }
  if (!missing.empty()) throw platform::KeyNotFoundError("no list or system is called " + *missing.begin());
}
