/*
 * Keeps a list of windows that want the back action, the latest at the end. The last visible one
 * is the current owner, and running the action calls its close function. Taking also remembers
 * which control was selected, and leaving selects that control again for keyboard users.
 */
#include "ui/menu/back_override.h"

#include <algorithm>

#include "platform/core/game_object.h"
#include "platform/ui/event_system.h"

namespace game {
namespace {

struct Owner {
  Ref<Component> Window;
  std::function<void()> Close;
  Ref<GameObject> Opener;  // control that was selected before; null without a visible selection
};
PerRun<std::vector<Owner>> owners;

/// Returns the selected control of a player who uses the keyboard.
Ref<GameObject> SelectedByKey() {
  const Ref<EventSystem> system = EventSystem::Current();
  return system && system->ShowsSelection ? system->CurrentSelectedGameObject() : nullptr;
}

/// Selects the opener again, unless the player has selected a control outside of the window.
void ReturnSelection(const Component& window, const Ref<GameObject>& opener) {
  const Ref<EventSystem> system = EventSystem::Current();
  if (!opener || !opener->ActiveInHierarchy() || !system || !system->ShowsSelection) return;
  const Ref<GameObject> selected = system->CurrentSelectedGameObject();
  // A selection outside the window is the player's own choice and stays. Only an empty selection,
  // or one inside the window, is replaced.
  if (!selected || selected->GetTransform()->IsChildOf(window.GetTransform())) system->SetSelectedGameObject(opener);
}

bool IsVisible(const Owner& owner) { return owner.Window && owner.Window->GetGameObject()->ActiveInHierarchy(); }

const Owner* Current() {
  // Searches from the end. A hidden window is skipped but stays in the list, so it handles the
  // action again once it is visible.
  const auto last = std::find_if(owners->rbegin(), owners->rend(), IsVisible);
  return last == owners->rend() ? nullptr : &*last;
}

}  // namespace

void BackOverride::Take(const Ref<Component>& owner, std::function<void()> close) {
  Ref<GameObject> opener = SelectedByKey();
  std::erase_if(*owners, [&](const Owner& other) {
    // A window that takes the action twice keeps its first opener. If button A opened it and a
    // control B inside is selected now, the opener is still A.
    if (other.Window == owner) opener = other.Opener;
    // Drops null entries and the window's earlier entry, so a window is listed once and moves to
    // the end.
    return !other.Window || other.Window == owner;
  });
  owners->push_back({owner, std::move(close), opener});
}

void BackOverride::Leave(const Component& owner) {
  const auto left = std::ranges::find_if(*owners, [&](const Owner& other) { return other.Window == &owner; });
  if (left == owners->end()) return;
  // Copied first, because erasing the entry invalidates the iterator.
  const Ref<GameObject> opener = left->Opener;
  owners->erase(left);
  ReturnSelection(owner, opener);
}

bool BackOverride::IsTaken() { return Current() != nullptr; }

bool BackOverride::IsOpen(const Ref<Transform>& part) {
  return std::ranges::any_of(
      *owners, [&](const Owner& owner) { return IsVisible(owner) && owner.Window->GetTransform()->IsChildOf(part); });
}

bool BackOverride::IsTakenBy(const Component& owner) {
  const Owner* current = Current();
  return current && current->Window == &owner;
}

bool BackOverride::Run() {
  const Owner* owner = Current();
  if (!owner) return false;
  const std::function<void()> close = owner->Close;  // a copy, because closing removes the owner from the list
  close();
  return true;
}

void BackOverride::CloseAll() {
  // A close function may leave its window open, which would make it the owner again. The limit
  // ends the loop in that case.
  constexpr int mostWindows = 8;
  for (int i = 0; i < mostWindows && Run();) ++i;
}

}  // namespace game
