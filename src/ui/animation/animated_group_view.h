#pragma once

#include "framework/component.h"

namespace platform {
class Animator;
}

namespace game {

/// Shows some of its named groups, each by the flag of its own animator.
class AnimatedGroupView : public Behaviour, public IComponent {
 public:
  std::vector<std::string> SavedNames;
  std::vector<Ref<Animator>> SavedAnimators;
  FIELDS(Behaviour, SavedNames, SavedAnimators)

  OrderedMap<std::string, Ref<Animator>> Groups;

  void ShowGroup(std::string_view name);  // KeyNotFoundError
  void HideGroup(std::string_view name);
  void ResetAll(const std::vector<std::string>& names);  // only these are shown; ArgumentError
  void SaveEntries();
  void RestoreEntries();

  void Awake() override;
};

}  // namespace game
