#pragma once

#include "framework/framework.h"

namespace game {

class EntityLookup;
class IEngineService;

/// One line of a list that features extend: `INSTALL("BattleInstaller.RegisterCoreSystems", 17, LineOfSightSystem);`
/// in the feature's .cpp. What is installed is a system, or a function `void F(IEngineService&)` or `void F()`.
/// A list runs by number, then by name. Numbers that are not fixed are 500.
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

  static std::vector<Entry> ListOf(std::string_view list);         // in its order
  static void Run(std::string_view list, IEngineService& engine);  // an unknown list is empty
  static std::vector<std::string> Lists();                         // all that some line names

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
  static void Register(IEngineService& engine, EntityLookup* system);  // takes it over
};

}  // namespace game
