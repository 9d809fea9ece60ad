/*
 * Switches the profiler on by a program argument, and passes the begin and end of code sections on
 * to subscribers. Each of the two hooks holds an immutable list, which is exchanged as a whole, so
 * raising can go on while other threads subscribe.
 */
#include "devtools/performance/profiler_switch.h"

#include <atomic>

#include "platform/core/profiler.h"
#include "platform/machine/application.h"

namespace game {
namespace {

/// Holds subscribers for several threads. A change replaces the whole list by a changed copy.
template <class Subscriber>
class SharedHook {
 public:
  void Add(Subscriber subscriber) {
    Exchange([=](List& list) { list.push_back(subscriber); });
  }
  void Remove(Subscriber subscriber) {
    // Searches from the end, so the latest of equal subscribers goes: A, B, A becomes A, B. An
    // unknown subscriber changes nothing.
    Exchange([=](List& list) {
      const auto last = std::find(list.rbegin(), list.rend(), subscriber);
      if (last != list.rend()) list.erase(std::prev(last.base()));
    });
  }
  void Raise(auto... arguments) const {
    // The loaded pointer keeps this list alive during the calls. Changes made meanwhile count from
    // the next raise on.
    const std::shared_ptr<const List> list = current.load();
    if (!list) return;
    for (Subscriber subscriber : *list) subscriber(arguments...);
  }

 private:
  using List = std::vector<Subscriber>;

  void Exchange(auto&& change) {
    for (std::shared_ptr<const List> seen = current.load();;) {
      List changed = seen ? *seen : List();
      change(changed);
      // If another thread was faster, seen now holds its list and the change is applied again to a
      // new copy. So a change may run several times and must touch only the list it is given.
      if (current.compare_exchange_weak(seen, std::make_shared<const List>(std::move(changed)))) return;
    }
  }

  std::atomic<std::shared_ptr<const List>> current;
};

SharedHook<DebugHooks::SectionBegin> sectionBegin;
SharedHook<DebugHooks::SectionEnd> sectionEnd;

// Do nothing, because the profiler takes its own samples.
void IgnoreBegin(std::string_view) {}
void IgnoreEnd() {}

}  // namespace

void ProfilerSwitch::Init() {
  const std::vector<std::string>& arguments = Application::Arguments();
  if (std::find(arguments.begin(), arguments.end(), Switch) != arguments.end()) Profiler::Enabled = true;
  // Removing first keeps a repeated Init from subscribing the same function twice.
  DebugHooks::RemoveSectionBegin(&IgnoreBegin);
  DebugHooks::AddSectionBegin(&IgnoreBegin);
  DebugHooks::RemoveSectionEnd(&IgnoreEnd);
  DebugHooks::AddSectionEnd(&IgnoreEnd);
}

void DebugHooks::RaiseSectionBegin(std::string_view name) { sectionBegin.Raise(name); }
void DebugHooks::RaiseSectionEnd() { sectionEnd.Raise(); }
void DebugHooks::AddSectionBegin(SectionBegin subscriber) { sectionBegin.Add(subscriber); }
void DebugHooks::AddSectionEnd(SectionEnd subscriber) { sectionEnd.Add(subscriber); }
void DebugHooks::RemoveSectionBegin(SectionBegin subscriber) { sectionBegin.Remove(subscriber); }
void DebugHooks::RemoveSectionEnd(SectionEnd subscriber) { sectionEnd.Remove(subscriber); }

}  // namespace game
