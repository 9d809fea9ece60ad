#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "platform/core/operation.h"

namespace platform {

/// A coroutine. The behaviour that starts it owns it: `Routine Blink() { ... co_await Seconds(0.1f); }`. Parameters are
/// stored by value.
class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
  Routine& operator=(Routine other) noexcept { return std::swap(handle, other.handle), *this; }
  ~Routine() {
    if (handle) handle.destroy();
  }

  Handle Release() { return std::exchange(handle, {}); }

 private:
  explicit Routine(Handle handle) : handle(handle) {}
  Handle handle;
};

struct RoutineRun;  // a started routine

/// Identifies a started routine, to stop it or to wait for it.
class Coroutine {
 public:
  Coroutine() = default;
  explicit Coroutine(std::shared_ptr<RoutineRun> run) : run(std::move(run)) {}
  bool IsDone() const;  // also true if it was stopped or never started
  const std::shared_ptr<RoutineRun>& Run() const { return run; }

 private:
  std::shared_ptr<RoutineRun> run;
};

// Values for co_await. Every wait lasts until a later frame, except `EndOfFrame`, which can end in the same one.
struct NextFrame {};
struct EndOfFrame {};
struct Seconds {  // of scaled time
  explicit Seconds(float value) : Value(value) {}
  float Value;
};

struct RoutineWait {
  enum class Kind { Frame, EndOfFrame, Time, Condition } For = Kind::Frame;
  float Seconds = 0;
  std::function<bool()> IsOver;  // set for conditions
};

struct Routine::promise_type {
  RoutineWait Wait;
  std::exception_ptr Failure;

  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void unhandled_exception() { Failure = std::current_exception(); }
  void return_void() {}

  std::suspend_always await_transform(NextFrame) { return Until({}); }
  std::suspend_always await_transform(EndOfFrame) { return Until({.For = RoutineWait::Kind::EndOfFrame}); }
  std::suspend_always await_transform(Seconds time) {
    return Until({.For = RoutineWait::Kind::Time, .Seconds = time.Value});
  }
  std::suspend_always await_transform(const Coroutine& other) {
    return Until({.For = RoutineWait::Kind::Condition, .IsOver = [other] { return other.IsDone(); }});
  }
  template <class Operation>  // any class with IsDone(); null ends the wait in the next frame
  std::suspend_always await_transform(std::shared_ptr<Operation> operation) {
    return Until(
        {.For = RoutineWait::Kind::Condition, .IsOver = [operation] { return !operation || operation->IsDone(); }});
  }

 private:
  std::suspend_always Until(RoutineWait wait) { return Wait = std::move(wait), std::suspend_always(); }
};

}  // namespace platform
