#include "ui/menu/back_override.h"

#include <algorithm>

namespace game {
namespace {

struct Owner {
  Ref<Component> Window;
  std::function<void()> Close;
};
PerRun<std::vector<Owner>> owners;

const Owner* Current() {
  const auto last = std::find_if(owners->rbegin(), owners->rend(), [](const Owner& owner) {
    return owner.Window && owner.Window->GetGameObject()->ActiveInHierarchy();
  });
  return last == owners->rend() ? nullptr : &*last;
}

}  // namespace

void BackOverride::Take(const Ref<Component>& owner, std::function<void()> close) {
  std::erase_if(*owners, [&](const Owner& other) { return !other.Window || other.Window == owner; });
  owners->push_back({owner, std::move(close)});
}

void BackOverride::Leave(const Component& owner) {
  std::erase_if(*owners, [&](const Owner& other) { return other.Window == &owner; });
}

bool BackOverride::IsTaken() { return Current() != nullptr; }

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
  constexpr int mostWindows = 8;
  for (int i = 0; i < mostWindows && Run();) ++i;
}

}  // namespace game
