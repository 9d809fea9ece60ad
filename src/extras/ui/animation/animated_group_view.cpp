/*
 * Switches named groups through the shown flag of their animators. The map is what the methods
 * work with, while two parallel lists hold the same entries in the serialised fields. SaveEntries
 * fills the lists from the map, and Awake rebuilds the map from them.
 */
#include "extras/ui/animation/animated_group_view.h"

#include "platform/animation/animator.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_ext.h"

namespace game {

void AnimatedGroupView::Awake() {
  // Without saved names the map is kept, so entries added in code before Awake survive.
  if (!SavedNames.empty()) RestoreEntries();
}

void AnimatedGroupView::ShowGroup(std::string_view name) { Groups.At(name)->SetBool(ShownFlag, true); }
void AnimatedGroupView::HideGroup(std::string_view name) { Groups.At(name)->SetBool(ShownFlag, false); }

void AnimatedGroupView::ResetAll(const std::vector<std::string>& names) {
  for (auto& [name, group] : Groups) {
    if (group && group->GetGameObject()->ActiveSelf()) group->SetBool(ShownFlag, false);
  }
  for (const std::string& name : names) {
    // The check happens inside the loop. When it throws, the other groups are already hidden and
    // the names before the unknown one are already shown.
    if (!Groups.Contains(name)) throw ArgumentError("there is no group " + name + " to show");
    if (const Ref<Animator> group = Groups.At(name)) {
      // The object is activated first, since the hiding loop skips inactive groups and an inactive
      // animator would not play.
      UiExt::SetActive(*group, true);
      group->SetBool(ShownFlag, true);
    }
  }
}

void AnimatedGroupView::SaveEntries() {
  SavedNames = Groups.Keys();
  SavedAnimators.clear();
  for (auto& [name, group] : Groups) SavedAnimators.push_back(group);
}

// Pairs the lists by index, so both must keep the same order and length.
void AnimatedGroupView::RestoreEntries() {
  Groups = {};
  for (int i = 0; i < std::ssize(SavedNames); ++i) Groups.Add(SavedNames[i], At(SavedAnimators, i));
}

}  // namespace game
