#pragma once

#include "framework/framework.h"

namespace game {

class EntityLookup;
class IEngineService;

/// Adds a system, or a function `void F(IEngineService&)` or `void F()`, to a list that features extend. Use it in the
/// feature's .cpp: `INSTALL("BattleInstaller.RegisterCoreSystems", 17, LineOfSightSystem);`. Entries run by number,
/// then by name. Use 500 if the number does not matter.
#define INSTALL(List, Number, ...)                    \
  static const ::game::Installers::Line INSTALL_NAME( \
      installed, __COUNTER__)({List, Number, #__VA_ARGS__, ::game::Installers::For<__VA_ARGS__>()})
#define INSTALL_NAME(a, b) INSTALL_PASTE(a, b)
#define INSTALL_PASTE(a, b) a##b

class Installers {
 public:
  using Action = void (*)(IEngineService& engine);
  struct Entry {
    std::string_view List;
    int Number;
    std::string_view Name;
    Action Install;
  };
  struct Line {
    Line(Entry entry);
  };

  static std::vector<Entry> ListOf(std::string_view list);         // in running order
  static void Run(std::string_view list, IEngineService& engine);  // does nothing for an unknown list
  static std::vector<std::string> Lists();                         // the names of all lists

  template <class System>
  static Action For() {
    return [](IEngineService& engine) { Register(engine, new System); };
  }
  template <auto Function>
  static Action For() {
    return [](IEngineService& engine) {
      if constexpr (requires { Function(engine); }) {
        Function(engine);
      } else {
        Function();
      }
    };
  }

 private:
  static void Register(IEngineService& engine, EntityLookup* system);  // takes ownership of `system`
};

}  // namespace game
