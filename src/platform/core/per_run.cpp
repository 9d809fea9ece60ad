#include "platform/core/per_run.h"

#include <algorithm>

#include "platform/core/run_state.h"

namespace platform {
namespace {

/// All RunPointers that were ever set. Never destroyed: static objects use it until the program ends.
std::vector<RunPointer*>& Listed() {
  static auto& listed = *new std::vector<RunPointer*>;
  return listed;
}

RunState& FirstState() {
  static auto& first = *new RunState;
  return first;
}

RunState* current = nullptr;  // null until the first use

}  // namespace

RunState& RunState::Current() {
  if (!current) current = &FirstState();
  return *current;
}

void RunState::Enter() {
  RunState& last = Current();
  if (&last == this) return;
  const std::vector<RunPointer*>& all = Listed();
  last.pointers.resize(all.size());
  pointers.resize(all.size());
  for (std::size_t i = 0; i < all.size(); ++i) last.pointers[i] = std::exchange(all[i]->value, pointers[i]);
  current = this;
}

RunState::~RunState() {
  Enter();
  for (ResetPerRun(); !lasting.empty(); ResetPerRun()) DestroyLast(lasting);  // destroying a value can create others
  FirstState().Enter();
}

void RunState::DestroyLast(std::vector<Owned>& values) {
  const Owned last = values.back();
  values.pop_back();
  last.Destroy(std::exchange(last.Pointer->value, nullptr));
}

void ResetPerRun() {
  auto& values = RunState::Current().ofRun;
  while (!values.empty()) RunState::DestroyLast(values);  // destroying a value can create others
}

void RunPointer::List() {
  Listed().push_back(this);
  isListed = true;
}

void RunPointer::Own(void* made, Destroyer destroy, Lasts lasts) {
  *this = made;
  RunState& state = RunState::Current();
  (lasts == Lasts::Run ? state.ofRun : state.lasting).push_back({this, destroy});
}

void RunPointer::Forget() {
  static RunPointer unused;  // keeps the places of all other pointers
  std::erase_if(RunState::Current().ofRun, [this](const auto& each) { return each.Pointer == this; });
  std::replace(Listed().begin(), Listed().end(), this, &unused);
}

}  // namespace platform
