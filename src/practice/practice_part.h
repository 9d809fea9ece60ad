#pragma once

#include <map>

#include "net/sharing/commands.h"

namespace game {

/// Base class for the parts of an owner: desks are parts of a player, topics are parts of a battle. Each part answers
/// some of the client's events. A `Line` in the part's .cpp adds the part to all owners.
template <class Part, class Owner>
class PracticePart {
 public:
  using Targets = std::vector<EntityPointer>;
  struct Line {
    Line(int number, Part* (*make)(Owner&)) { Makers().emplace(number, make); }
  };
  /// Creates the owner's parts, in the order of their numbers.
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
  /// Answers an event about one entity: the first one that the event is sent to.
  template <class E>
  void AnswerAbout(std::function<void(E& event, EntityId subject)> answer) {
    Answer<E>([answer](E& event, const Targets& targets) {
      if (!targets.empty()) answer(event, targets.front()->Id());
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
