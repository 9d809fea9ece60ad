#pragma once

#include "framework/component.h"

namespace platform {
class Animator;
}

namespace game {

/// Shows and hides groups of objects by their names. Each group has its own animator.
class AnimatedGroupView : public Behaviour, public IComponent {
 public:
  std::vector<std::string> SavedNames;
  std::vector<Ref<Animator>> SavedAnimators;
  FIELDS(Behaviour, SavedNames, SavedAnimators)

  OrderedMap<std::string, Ref<Animator>> Groups;

  void ShowGroup(std::string_view name);  // throws KeyNotFoundError for an unknown name
  void HideGroup(std::string_view name);
  /// Shows only the groups in `names`. Throws ArgumentError for an unknown name.
  void ResetAll(const std::vector<std::string>& names);
  void SaveEntries();
  void RestoreEntries();

  void Awake() override;
};

}  // namespace game
