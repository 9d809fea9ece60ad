#pragma once

#include <map>

#include "net/sharing/commands.h"

namespace game {

/// One of the parts that together make up their owner: each answers the client's events that it knows. A part is
/// defined in its .cpp, which adds it to the list with a Line.
template <class Part, class Owner>
class PracticePart {
 public:
  using Targets = std::vector<EntityPointer>;
  struct Line {
    Line(int number, Part* (*make)(Owner&)) { Makers().emplace(number, make); }
  };
  /// In the order of their numbers.
  static std::vector<std::unique_ptr<Part>> OpenAll(Owner& owner) {
    std::vector<std::unique_ptr<Part>> parts;
    for (const auto& [number, make] : Makers()) parts.emplace_back(make(owner));
    return parts;
  }

  void OnEvent(EcsEvent& event, const Targets& targets) {
    for (const auto& answer : answers) answer(event, targets);
  }

 protected:
  template <class E>
  void Answer(std::function<void(E& event, const Targets& targets)> answer) {
    answers.push_back([answer](EcsEvent& event, const Targets& targets) {
      if (auto* wanted = dynamic_cast<E*>(&event)) answer(*wanted, targets);
    });
  }

 private:
  static auto& Makers() {
    static std::multimap<int, Part* (*)(Owner&)> makers;
    return makers;
  }

  std::vector<std::function<void(EcsEvent&, const Targets&)>> answers;
};

}  // namespace game
