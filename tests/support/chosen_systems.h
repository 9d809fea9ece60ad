#pragma once

#include <set>
#include <string>

namespace game {
class IEngineService;
}

namespace test {

/// Installs the systems with these names, in the order of the game's lists. The name of a list stands for all of it.
/// An unknown name throws KeyNotFoundError.
void InstallChosen(game::IEngineService& engine, const std::set<std::string>& names);

template <class Names>
void InstallChosen(game::IEngineService& engine, const Names& names) {
  InstallChosen(engine, std::set<std::string>(names.begin(), names.end()));
}

}  // namespace test
